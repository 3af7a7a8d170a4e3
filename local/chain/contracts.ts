import { spawn } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { mkdir, open, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { posix } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Abi, Hex } from 'viem';
import { CACHE, keepOnDisk } from './keepOnDisk';

/** A compiled contract. `bytecode` creates it, `deployedBytecode` is its code on the chain. */
export type Contract = { abi: Abi; bytecode: Hex; deployedBytecode: Hex };

const SOURCES = fileURLToPath(new URL('./contracts/', import.meta.url));

const require = createRequire(import.meta.url);

type Sources = Record<string, { content: string }>;

const folders = new Map<string, Promise<Record<string, Contract>>>();

/**
 * Reads a contract from the contracts folder: "Token", or "swaps/Router" from a subfolder. Each folder is compiled
 * separately, and again only after a change of its sources.
 */
export async function readContract(path: string): Promise<Contract> {
  const contract = (await readFolder(posix.dirname(path)))[posix.basename(path)];
  if (!contract) throw new Error(`There is no contract "${path}"`);
  return contract;
}

export async function compileAllContracts(): Promise<void> {
  const files = (await readdir(SOURCES, { recursive: true })).filter((file) => file.endsWith('.sol'));
  for (const folder of new Set(files.map(posix.dirname))) await readFolder(folder);
}

/**
 * Compiles a test's own Solidity source and returns its last contract. It can import from the contracts folder:
 * `import "Token.sol";`. Results are cached.
 */
export async function compileContract(source: string): Promise<Contract> {
  const name = [...source.matchAll(/\bcontract\s+(\w+)\s*(?:is\b|\{)/g)].at(-1)?.[1] ?? '';
  const contract = (await readCompiled({ 'test.sol': { content: source } }))[name];
  if (!contract) throw new Error('The text holds no contract');
  return contract;
}

function readFolder(folder: string): Promise<Record<string, Contract>> {
  const compiled = folders.get(folder) ?? compileFolder(folder);
  folders.set(folder, compiled);
  compiled.catch(() => folders.delete(folder));
  return compiled;
}

async function compileFolder(folder: string): Promise<Record<string, Contract>> {
  const files = (await readdir(`${SOURCES}${folder}`)).filter((file) => file.endsWith('.sol')).sort();
  const paths = files.map((file) => posix.join(folder, file));
  return readCompiled(Object.fromEntries(await Promise.all(paths.map(async (path) => [path, await readSource(path)]))));
}

/** Reads a source from the contracts folder, or else from an installed package. */
async function readSource(path: string): Promise<{ content: string }> {
  return { content: await readFile(`${SOURCES}${path}`, 'utf8').catch(() => readFile(require.resolve(path), 'utf8')) };
}

async function withImports(own: Sources): Promise<Sources> {
  const sources = new Map(Object.entries(own));
  for (const [importer, { content }] of sources) {
    for (const [, written = ''] of content.matchAll(/(?:^|;)\s*import\b[^"';]*["']([^"']+)["']/gm)) {
      const path = written.startsWith('.') ? posix.join(posix.dirname(importer), written) : written;
      if (!sources.has(path)) sources.set(path, await readSource(path));
    }
  }
  return Object.fromEntries(sources);
}

async function readCompiled(own: Sources): Promise<Record<string, Contract>> {
  const wanted = { '*': ['abi', 'evm.bytecode.object', 'evm.deployedBytecode.object'] };
  const question = JSON.stringify({
    language: 'Solidity',
    sources: await withImports(own),
    settings: {
      evmVersion: 'prague',
      optimizer: { enabled: true },
      outputSelection: Object.fromEntries(Object.keys(own).map((path) => [path, wanted])),
    },
  });
  const { version } = require('solc/package.json');
  return keepOnDisk({ from: [version, question], make: () => compile(question) });
}

/** Runs the compiler in its own process, because it blocks for a second. */
async function compile(question: string): Promise<Record<string, Contract>> {
  const solc = require.resolve('solc/solc.js');
  // Exchange data by files: the compiler doesn't wait for pipes, so long texts would be cut off.
  const draft = `${CACHE}${randomUUID()}`;
  await mkdir(CACHE, { recursive: true });
  await writeFile(`${draft}.question`, question);
  const files = [await open(`${draft}.question`), await open(`${draft}.answer`, 'w')] as const;
  const [from, to] = files.map(({ fd }) => fd);
  await once(spawn(process.execPath, [solc, '--standard-json'], { stdio: [from, to, 'ignore'] }), 'exit');
  await Promise.all(files.map((file) => file.close()));
  const output = await readFile(`${draft}.answer`, 'utf8');
  await Promise.all(['question', 'answer'].map((part) => rm(`${draft}.${part}`)));

  // The compiler prints a remark before its answer.
  const answer: CompilerAnswer = JSON.parse(output.slice(output.indexOf('{')));
  const errors = answer.errors?.filter(({ severity }) => severity === 'error') ?? [];
  if (errors.length > 0) throw new Error(errors.map(({ formattedMessage }) => formattedMessage).join('\n'));
  return Object.fromEntries(
    Object.values(answer.contracts ?? {}).flatMap((file) =>
      Object.entries(file).map(([name, { abi, evm }]) => [
        name,
        { abi, bytecode: `0x${evm.bytecode.object}`, deployedBytecode: `0x${evm.deployedBytecode.object}` },
      ]),
    ),
  );
}

type CompilerAnswer = {
  errors?: { severity: string; formattedMessage: string }[];
  contracts?: Record<
    string,
    Record<string, { abi: Abi; evm: { bytecode: { object: string }; deployedBytecode: { object: string } } }>
  >;
};
