import { spawnSync } from 'node:child_process';

/** Installs a program with apt-get. Does nothing without apt-get or the rights for it. */
export function installPackage(name: string): void {
  if (process.getuid?.() !== 0 || spawnSync('apt-get', ['--version']).status !== 0) return;
  console.log(`Installing ${name} from the system packages ...`);
  spawnSync('apt-get', ['update'], { stdio: 'ignore' });
  spawnSync('apt-get', ['install', '-y', name], { stdio: 'ignore' });
}
