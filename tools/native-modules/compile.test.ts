import { spawnSync } from 'node:child_process';
import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { installPackage } from '../lib/installPackage';
import { run } from '../lib/processes';

const COMPILER = 'node_modules/kotlin-compiler';
const EXPO = 'node_modules/expo-modules-core/android/src';
/** The parts of Expo's sources that define how a module describes itself. */
const EXPO_SOURCES = ['AppContext.kt', 'Promise.kt', 'exception', 'functions', 'modules', 'objects', 'providers'];
/** Stubs of the Android classes that the modules use. The real ones come only with Google's own tools. */
const PHONE = 'tools/native-modules/phone';

const hasJava = () => spawnSync('java', ['-version']).status === 0;

it("the app's own native modules compile", async () => {
  if (!hasJava()) installPackage('default-jre-headless');
  expect(hasJava(), 'Java is needed. Install it (Debian: apt-get install default-jre-headless).').toBe(true);
  const output = mkdtempSync(join(tmpdir(), 'native-modules-'));
  onTestFinished(() => rmSync(output, { recursive: true }));

  const modules = readdirSync('modules').map((name) => `modules/${name}/android/src/main/java`);
  const expo = EXPO_SOURCES.map((name) => `${EXPO}/main/java/expo/modules/kotlin/${name}`);
  const classes = `${COMPILER}/lib/kotlinx-coroutines-core-jvm.jar`;
  const finished = await run(
    `${COMPILER}/bin/kotlinc`,
    ['-nowarn', '-no-reflect', '-cp', classes, '-d', output, `${EXPO}/withoutCompose`, ...expo, PHONE, ...modules],
    // Compiling takes seconds: the virtual machine would spend longer on making it quick.
    { env: { JAVA_OPTS: '-Xmx1g -XX:+UseSerialGC -XX:TieredStopAtLevel=1' } },
  );
  const errors = finished.output.split('\n').filter((line) => line.includes(' error: '));
  // Expo's sources do not compile without the rest of Android. Their errors show that the compiler has run.
  expect(errors.length, finished.output).toBeGreaterThan(0);
  expect(errors.filter((line) => !line.includes('expo-modules-core'))).toEqual([]);
});
