"""Draws the rooms that the player decorates and writes their scenes. What stands where and what it costs: content/rooms; the
drawings: rooms/ beside this file. rooms-preview.py shows a whole room in seconds."""
import os, shutil, sys
from concurrent.futures import ProcessPoolExecutor

HERE = os.path.dirname(os.path.abspath(__file__))
READS = ['content/rooms', 'content/art/town', 'tools/art/rooms']


def make(folder, jobs):
    sys.path.insert(0, HERE)
    from rooms import files

    shutil.rmtree(folder, ignore_errors=True)
    with ProcessPoolExecutor(min(jobs, 4)) as pool:
        rooms = [file[:-5] for file in os.listdir(os.path.join(HERE, '..', '..', 'content', 'rooms'))]
        for done in [pool.submit(files.make_room, folder, name) for name in rooms] + [pool.submit(files.make_pictures, folder)]:
            done.result()
