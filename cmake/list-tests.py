"""Writes a CMake file that adds every test case of one program to ctest, with its folder's name before its own.

    list-tests.py PROGRAM FOLDER OUT
"""
import subprocess, sys

program, folder, out = sys.argv[1:]
listed = subprocess.run([program, '--list-test-cases', '--no-intro', '--no-version'], stdout=subprocess.PIPE, text=True, check=True).stdout
cases = [line for line in listed.splitlines() if line and not line.startswith(('[doctest]', '==='))]
environment = ';'.join(['SDL_VIDEODRIVER=offscreen', 'SDL_RENDER_DRIVER=opengles2', 'SDL_AUDIODRIVER=dummy', 'XDG_RUNTIME_DIR=/tmp'])
with open(out, 'w', encoding='utf-8') as file:
    for case in cases:
        wanted = case.replace(',', r'\,')           # a plain comma separates two names
        file.write(f'add_test([==[{folder}: {case}]==] [==[{program}]==] [==[--test-case={wanted}]==])\n'
                   f'set_tests_properties([==[{folder}: {case}]==] PROPERTIES TIMEOUT 300 ENVIRONMENT "{environment}"'
                   ' FAIL_REGULAR_EXPRESSION "test cases: +0 ")\n')        # the program has found no test of that name
