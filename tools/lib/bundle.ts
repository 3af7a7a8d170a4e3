import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { compileBytecode } from './compileBytecode';
import { run } from './processes';

export const EXPO_ENV = {
  EXPO_OFFLINE: '1',
  EXPO_NO_TELEMETRY: '1',
  EXPO_NO_TYPESCRIPT_SETUP: '1',
  // A script that is loaded later would be requested without its file ending, and Metro could pick the wrong form of a
  // library.
  EXPO_NO_METRO_LAZY: '1',
  BROWSER: 'none',
};

export type Platform = 'web' | 'android';

/** Where the bundled app finds the local back ends. A browser asks the server that its page came from. */
export const WORLD_OF_BUNDLE: Record<Platform, string> = { web: '/world', android: 'http://127.0.0.1:8787' };

/** Bundles the app unless nothing that goes into the bundle has changed since the last time. */
export async function bundle({ platform, project = '.' }: { platform: Platform; project?: string }) {
  const folder = join('.cache', 'bundles', `${project === '.' ? 'app' : basename(project)}-${platform}`);
  const stamp = join(folder, 'inputs.sha256');
  const inputs = hashInputs(project);
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === inputs) {
    return { folder, exitCode: 0, output: 'unchanged', seconds: 0 };
  }
  rmSync(folder, { recursive: true, force: true });
  const args = ['export', '--platform', platform, '--output-dir', join(process.cwd(), folder), '--source-maps'];
  // The script is kept for the simulated phone, and made into bytecode afterwards.
  if (platform === 'android') args.push('--no-bytecode', '--no-minify');
  let result = await run('expo', args, {
    cwd: project,
    env: { ...EXPO_ENV, EXPO_PUBLIC_LOCAL_WORLD: WORLD_OF_BUNDLE[platform], EXPO_PUBLIC_ENVIRONMENT: 'local' },
  });
  if (result.exitCode === 0 && platform === 'android') result = await compileBytecode(folder, result);
  if (result.exitCode === 0) writeFileSync(stamp, inputs);
  return { folder, ...result };
}

function hashInputs(project: string): string {
  const roots = /^tools\/(bare|baseline)-app$/.test(project)
    ? [project]
    : ['app', 'packages', 'index.ts', 'tools/gallery'];
  const shared = [
    'package-lock.json',
    'app.config.ts',
    'metro.config.cjs',
    'babel.config.cjs',
    'tools/lib/bundle.ts',
    'tools/lib/defineOnDemand.cjs',
    'tools/lib/importFromSource.cjs',
  ];
  const listed = execFileSync('git', ['ls-files', '-co', '--exclude-standard', ...roots, ...shared], {
    encoding: 'utf8',
  });
  const hash = createHash('sha256');
  for (const name of listed.split('\n').filter((name) => name && existsSync(name) && !/\.test\.tsx?$/.test(name))) {
    hash.update(name).update(readFileSync(name));
  }
  return hash.digest('hex');
}
