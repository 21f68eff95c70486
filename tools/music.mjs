// npm run music [-- town waves …]: composes the town's sound files anew, into audio/.
// The finished files belong to the project; only this tool needs an encoder, ffmpeg.
import { spawnSync } from 'node:child_process';
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fail, installPackages, root } from './setup.mjs';

installPackages();
if (spawnSync('ffmpeg', ['-version']).status !== 0) fail('ffmpeg is needed to encode the music.');
const { runnerImport } = await import('vite');
const { module } = await runnerImport(join(root, 'music/files.ts'), { root, configFile: false, logLevel: 'warn' });
const { files, PACKET, RATE } = module;

const RUN = 4 * PACKET;

const ffmpeg = (input, ...args) => {
  const run = ['-v', 'error', '-y', ...args].map(String);
  const done = spawnSync('ffmpeg', run, { input, stdio: ['pipe', 'pipe', 'inherit'], maxBuffer: 1 << 26 });
  if (done.status !== 0) fail('ffmpeg could not encode it.');
  return done.stdout;
};

/** The packets of an ADTS stream; each tells its own length. */
function packetsOf(stream) {
  const packets = [];
  for (let at = 0; at < stream.length; at += packets.at(-1).length)
    packets.push(stream.subarray(at, at + ((stream.readUIntBE(at + 3, 3) >> 5) & 0x1fff)));
  return packets;
}

/**
 * A packet overlaps with its neighbours, and next to silence an encoder smears: a loop would click once a round. So
 * the loop is encoded with a little more of itself on both sides, and the file holds exactly its own packets, led by a
 * copy of the last one. Players skip the first packet of every file; here it makes the start continue the end.
 */
function encode(name, wave) {
  const run = new Float32Array(wave.length + 2 * RUN);
  run.set(wave.subarray(-RUN));
  run.set(wave, RUN);
  run.set(wave.subarray(0, RUN), RUN + wave.length);
  const raw = ['-f', 'f32le', '-ar', RATE, '-ac', 1, '-i', '-'];
  // The view's mixer lets little through above 5 kHz. The other coders now and then garble a drum beat.
  const aac = ['-c:a', 'aac', '-aac_coder', 'fast', '-b:a', '50k', '-cutoff', 8000, '-f', 'adts', '-'];
  const first = RUN / PACKET + 1;
  const packets = packetsOf(ffmpeg(Buffer.from(run.buffer), ...raw, ...aac)).slice(first, first + wave.length / PACKET);

  const file = join(root, 'audio', `${name}.m4a`);
  const plain = ['-map_metadata', -1, '-fflags', '+bitexact', '-movie_timescale', RATE, '-movflags', '+faststart'];
  ffmpeg(Buffer.concat([packets.at(-1), ...packets]), '-f', 'aac', '-i', '-', '-c', 'copy', ...plain, file);
  const bytes = readFileSync(file);
  const edit = bytes.indexOf('elst') + 12;
  bytes.writeUInt32BE(wave.length, edit);
  bytes.writeUInt32BE(PACKET, edit + 4);
  writeFileSync(file, bytes);
  return bytes.length;
}

const names = process.argv.slice(2);
for (const name of names)
  if (!files.has(name)) fail(`There is no "${name}"; the files are ${[...files.keys()].join(' ')}.`);
for (const [name, make] of files) {
  if (names.length > 0 && !names.includes(name)) continue;
  const wave = make();
  const size = encode(name, wave);
  console.log(`audio/${name}.m4a  ${(wave.length / RATE).toFixed(1)} s  ${Math.round(size / 1000)} kB`);
}
process.exit();
