import { resolve } from 'node:path';
import type { TestProject } from 'vitest/node';
import { bundle } from '../../tools/lib/bundle';

declare module 'vitest' {
  export interface ProvidedContext {
    /** The folder of the built app. */
    appFolder: string;
  }
}

export default async function setup(project: TestProject) {
  const { folder, exitCode, output } = await bundle({ platform: 'web' });
  if (exitCode !== 0) throw new Error(`the app could not be built:\n${output}`);
  project.provide('appFolder', resolve(folder));
}
