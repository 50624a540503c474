"""Writes a CMake file that adds every test case of one program to ctest, named "FOLDER: CASE" and labelled with its source file.

    list-tests.py PROGRAM FOLDER SOURCES OUT
"""
import os, subprocess, sys
from xml.etree import ElementTree

program, folder, sources, out = sys.argv[1:]
listed = subprocess.run([program, '--list-test-cases', '--reporters=xml'], stdout=subprocess.PIPE, text=True, check=True).stdout
cases = [(case.get('name'), os.path.relpath(case.get('filename'), sources)) for case in ElementTree.fromstring(listed).iter('TestCase')]
environment = ';'.join(['SDL_VIDEODRIVER=offscreen', 'SDL_RENDER_DRIVER=opengles2', 'SDL_AUDIODRIVER=dummy', 'XDG_RUNTIME_DIR=/tmp'])
with open(out, 'w', encoding='utf-8') as file:
    for case, source in cases:
        wanted = case.replace(',', r'\,')           # without the backslash, a comma separates two names
        file.write(f'add_test([==[{folder}: {case}]==] [==[{program}]==] [==[--test-case={wanted}]==])\n'
                   f'set_tests_properties([==[{folder}: {case}]==] PROPERTIES TIMEOUT 300 LABELS "{source}" ENVIRONMENT "{environment}"'
                   ' FAIL_REGULAR_EXPRESSION "test cases: +0 ")\n')        # the program has found no test of that name
