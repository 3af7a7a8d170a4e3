import { readFileSync } from 'node:fs';
import { SourceMap } from 'node:module';
import { expect, inject, it } from 'vitest';
import { findScript } from '../lib/compileBytecode';
import { readAndroidBundle } from './AndroidBundle';
import { SimulatedAndroid } from './SimulatedAndroid';

const folder = inject('androidFolder');
const FILE = 'app/platform/file-storage/checkFileName.ts';

it('the place of a failure on the phone leads to the line of its source', () => {
  const phone = new SimulatedAndroid(readAndroidBundle(folder));
  const { checkFileName } = phone.load<typeof import('~/platform/file-storage/checkFileName')>(FILE);
  let stack = '';
  try {
    checkFileName('../vault');
  } catch (error) {
    stack = (error as Error).stack ?? '';
  }
  const [, line, column] = /index\.android\.js:(\d+):(\d+)/.exec(stack) ?? [];
  const map = new SourceMap(JSON.parse(readFileSync(`${findScript(folder)}.map`, 'utf8')));
  const lines = readFileSync(FILE, 'utf8').split('\n');
  expect(map.findEntry(Number(line) - 1, Number(column) - 1)).toMatchObject({
    originalSource: `/${FILE}`,
    originalLine: lines.findIndex((text) => text.includes('throw new')),
  });
});
