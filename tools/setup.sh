# Shared by ./run and ./test, which source it: installs missing packages, once, and builds.
ROOT=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
BUILD=${BUILD:-$ROOT/build}
[[ $BUILD = /* ]] || BUILD=$PWD/$BUILD
CONFIGURE=${CONFIGURE:-}
CACHE=$ROOT/.cache
export no_proxy=127.0.0.1,localhost,${no_proxy:-${NO_PROXY:-}}             # a company's proxy can't reach the servers on this machine
[ -w "${HOME:-/}" ] || export npm_config_cache=$CACHE/npm                   # in a build server's container, users may have no home
mkdir -p "$CACHE" || exit 1
# Stops if a folder belongs to another user, for example because ./run was started as root once. Otherwise every step would fail with a
# different message.
for place in "$CACHE" "$CACHE/lock" "$BUILD" "$BUILD/.ninja_log"; do
  [ ! -e "$place" ] || [ -w "$place" ] && continue
  echo "$place belongs to $(stat -c %U "$place"), so only they can build there. Change its owner with chown, or use a copy of your own." >&2
  exit 1
done

# llvm-19 adds the names of functions and lines to sanitizer reports; libclang-rt contains the sanitizers.
LIBRARIES="libsdl2-dev libfreetype-dev libharfbuzz-dev libstb-dev libfmt-dev nlohmann-json3-dev libcurl4-openssl-dev
  zlib1g-dev liblz4-dev libimgui-dev libcpp-httplib-dev doctest-dev libbenchmark-dev"
PACKAGES="clang-19 clang-format-19 lld-19 libclang-rt-19-dev llvm-19 cmake ninja-build pkgconf $LIBRARIES
  librsvg2-bin python3-pil ca-certificates libegl1 libgles2 libgl1-mesa-dri"

install_packages() {
  local missing=() package installed own
  installed=$(dpkg-query -W -f ' ${db:Status-Status}:${Package} ' 2>/dev/null)
  # Debian 14 and later have only a newer clang, in packages without a version in their names.
  own=$(dpkg-query -W -f '${Version}' clang 2>/dev/null)
  [[ $installed = *" installed:clang-19 "* || $own < 1:20 ]] || PACKAGES=${PACKAGES//-19}
  for package in $PACKAGES; do [[ $installed = *" installed:$package "* ]] || missing+=("$package"); done
  # npm downloads the icons and the font that the pictures are drawn from. The npm of Windows, which WSL finds in its PATH, can't do it.
  { command -v node && command -v npm | grep -v "^/mnt/./"; } >/dev/null || missing+=(npm)
  [ ${#missing[@]} -eq 0 ] && return
  if ! command -v apt-get >/dev/null; then             # other systems name their packages differently
    [ -e "$BUILD/build.ninja" ] || echo "There is no apt-get here. Please install what Debian calls ${missing[*]//-19}" >&2
    return
  fi
  local wanted; wanted=$(sed -E 's/([^ ]*)-19([^ ,]*)/& | \1\2 (>= 1:20)/g' <<<"${missing[*]/%/,}")
  local install="apt-get update -qq && apt-get satisfy -y -qq -o DPkg::Lock::Timeout=600 --no-install-recommends \"$wanted\""
  local as_root=()
  if [ "$(id -u)" -ne 0 ]; then
    if ! command -v sudo >/dev/null; then echo "Packages are missing. Run: su - -c '$install'" >&2; exit 1; fi
    local ask=(-n)
    [ ! -t 0 ] || ask=(-p "To install missing packages, enter the password of %u: ")
    if ! sudo "${ask[@]}" true 2>/dev/null; then echo "Packages are missing. Run: sudo sh -c '$install'" >&2; exit 1; fi
    as_root=(sudo)
  fi
  echo "Installing, once, which can take some minutes: ${missing[*]}"
  local log=$CACHE/install.log
  # Tries again while another program uses apt: a new machine installs updates in its first minutes, and apt itself waits only for
  # some of its locks.
  until "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive LC_ALL=C sh -c "$install" >"$log" 2>&1; do
    grep -q "Could not get lock" "$log" && [ $SECONDS -lt 600 ] && sleep 5 && continue
    tail -n 5 "$log" | cut -c -300 >&2                # after Ctrl-C, apt lists all packages that it hasn't installed, in one line
    exit 1
  done
}

# Processes that call this at the same time wait for each other, so that nothing is installed twice.
prepare() {
  exec 9>"$CACHE/lock"
  flock -w 5 9 || { echo "Waiting for downloads that have already begun"; flock 9; }
  install_packages
  flock -u 9
  exec 9>&-
}

# A system update installs headers that are older than the build, so ninja doesn't notice them, and may remove the compiler that cmake
# remembers. If the compiler or a library has changed, everything is built from scratch. Only cmake's files are deleted, because the build
# folder may also contain saved players.
renew() {
  local system; system=$({
    TZ=UTC stat -L -c '%n %y' "$(command -v clang++-19 || command -v clang++)"
    # The precompiled headers contain the headers of these packages, so each new version counts. Of the other libraries, only the upstream
    # version counts, because security updates leave headers unchanged.
    dpkg-query -W -f '${Package} ${Version}\n' libc6-dev 'libstdc++-[1-9]*-dev' libfmt-dev
    dpkg-query -W -f '${Package} ${source:Upstream-Version}\n' $LIBRARIES
  } 2>/dev/null)
  cmp -s "$BUILD/system" - <<<"$system" && return
  rm -rf "$BUILD"/{build.ninja,CMakeCache.txt,CMakeFiles}
  mkdir -p "$BUILD" && echo "$system" >"$BUILD/system"
}

# Whether anything was compiled yet. Tests like ./test format only configure the build.
has_compiled() { [ -f "$BUILD/build.ninja" ] && [ -f "$BUILD/lib/libengine.a" ]; }

# announce WHAT MINUTES: says how long the first build takes. MINUTES is the time that it takes on a single processor core.
announce() {
  isAnnounced=true
  has_compiled || echo "$1. The first time, this takes about $(($2 / $(nproc) + 1)) minutes, later only seconds."
}

# fail: ends a build that has failed. If the disk is full, the compiler says so only between the lines of its own crash.
fail() {
  [ "$(df -Pm "$BUILD" | awk 'NR == 2 { print $4 }')" -gt 100 ] || echo "The disk of $BUILD is full. A complete build needs 4 GB." >&2
  exit 1
}

# build TARGET…: configures on first use. Outside a terminal it prints only errors, and its progress once a minute: some build servers stop
# a build that prints nothing for ten minutes.
build() {
  # Two builds at the same time would damage ninja's log, and the next one would compile everything again.
  mkdir -p "$BUILD"
  exec 8>"$BUILD/lock"
  flock -n 8 || { echo "Waiting until another build of this folder has finished"; flock 8; }
  renew
  ${isAnnounced:-false} || [ "$*" = build.ninja ] || has_compiled ||
    echo "Building. The first time, this takes some minutes, later only seconds."
  if [ ! -f "$BUILD/build.ninja" ]; then
    cmake -S "$ROOT" -B "$BUILD" -G Ninja $CONFIGURE >"$CACHE/configure.log" 2>&1 || { cat "$CACHE/configure.log" >&2; exit 1; }
  fi
  # Stores the number of the build for the game, if a build server sets one.
  local name=$BUILD/content/BuildInfo.txt
  if [ -z "${BUILD_NUMBER:-}" ]; then rm -f "$name"
  else mkdir -p "$BUILD/content" && printf '{"branchName":"%s","buildNum":"%s"}' "${BRANCH_NAME:-}" "$BUILD_NUMBER" >"$name"; fi
  if [ -t 1 ]; then ninja -C "$BUILD" "$@" || fail
  else
    local log line printed=$SECONDS; log=$(mktemp)
    ninja -C "$BUILD" "$@" 2>&1 | tee "$log" | while read -r -t 60 line || [ $? -gt 128 ]; do
      [ $((SECONDS - printed)) -ge 60 ] || continue
      echo "Building: $(sed -nE 's|^\[([0-9]+)/([0-9]+)\].*|\1 of \2|p' "$log" | tail -n 1) steps are done"
      printed=$SECONDS
    done
    [ "${PIPESTATUS[0]}" = 0 ] || { grep -v '^\[[0-9/]*\] ' "$log" | tail -n 200 >&2; rm -f "$log"; fail; }
    rm -f "$log"
  fi
  exec 8>&-
}

# Headless runs draw real pictures without a display. XDG_RUNTIME_DIR and EGL_LOG_LEVEL silence SDL's warning about a missing session and
# EGL's warnings about GPUs that it skips.
headless() {
  export SDL_VIDEODRIVER=offscreen SDL_RENDER_DRIVER=opengles2 SDL_AUDIODRIVER=${SDL_AUDIODRIVER:-dummy}
  export XDG_RUNTIME_DIR=${XDG_RUNTIME_DIR:-/tmp} LIBGL_ALWAYS_SOFTWARE=1 EGL_LOG_LEVEL=fatal
}
