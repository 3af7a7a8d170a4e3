import { startLocalWorld } from 'local-world';
import type { TestProject } from 'vitest/node';

declare module 'vitest' {
  export interface ProvidedContext {
    /** The local world that all browser tests of this run share; tests on Node start their own. */
    worldUrl: string;
  }
}

export default async function setup(project: TestProject) {
  const world = await startLocalWorld({});
  project.provide('worldUrl', world.url);
  return () => world.stop();
}
