import type { TestProject } from 'vitest/node';
import { bundle } from '../lib/bundle';

declare module 'vitest' {
  export interface ProvidedContext {
    /** Where the Android bundle lies. */
    androidFolder: string;
  }
}

export default async function setup(project: TestProject) {
  const { folder, exitCode, output } = await bundle({ platform: 'android' });
  if (exitCode !== 0) throw new Error(`the Android bundle could not be built:\n${output}`);
  project.provide('androidFolder', folder);
}
