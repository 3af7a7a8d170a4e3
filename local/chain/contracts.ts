import { spawn } from 'node:child_process';
import { createHash, randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { mkdir, readdir, readFile, rename, writeFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { text } from 'node:stream/consumers';
import { fileURLToPath } from 'node:url';
import type { Abi, Hex } from 'viem';

/** `bytecode` creates the contract; `deployedBytecode` is what then lies on the chain. */
export type Contract = { abi: Abi; bytecode: Hex; deployedBytecode: Hex };

const SOURCES = fileURLToPath(new URL('./contracts/', import.meta.url));
const CACHE = fileURLToPath(new URL('../../.cache/contracts/', import.meta.url));

let compiled: Promise<Record<string, Contract>> | undefined;

/** The contract of that name in the folder of contracts, compiled once for as long as no source changes. */
export async function readContract(name: string): Promise<Contract> {
  compiled ??= readCompiled().catch((error) => {
    compiled = undefined;
    throw error;
  });
  const contract = (await compiled)[name];
  if (!contract) throw new Error(`There is no contract "${name}"`);
  return contract;
}

async function readCompiled(): Promise<Record<string, Contract>> {
  const files = (await readdir(SOURCES)).filter((file) => file.endsWith('.sol')).sort();
  const sources = await Promise.all(
    files.map(async (file) => [file, { content: await readFile(`${SOURCES}${file}`, 'utf8') }]),
  );
  const question = JSON.stringify({
    language: 'Solidity',
    sources: Object.fromEntries(sources),
    settings: {
      evmVersion: 'prague',
      optimizer: { enabled: true },
      outputSelection: { '*': { '*': ['abi', 'evm.bytecode.object', 'evm.deployedBytecode.object'] } },
    },
  });
  const cached = `${CACHE}${createHash('sha256').update(question).digest('hex')}.json`;
  try {
    return JSON.parse(await readFile(cached, 'utf8'));
  } catch {
    const contracts = await compile(question);
    // Several worlds may compile at the same time: none may read what another has half written.
    const draft = `${CACHE}${randomUUID()}`;
    await mkdir(CACHE, { recursive: true });
    await writeFile(draft, JSON.stringify(contracts));
    await rename(draft, cached);
    return contracts;
  }
}

/** The compiler works for a second without a pause, so it gets a process of its own. */
async function compile(question: string): Promise<Record<string, Contract>> {
  const solc = createRequire(import.meta.url).resolve('solc/solc.js');
  const child = spawn(process.execPath, [solc, '--standard-json'], { stdio: ['pipe', 'pipe', 'ignore'] });
  const ended = once(child, 'exit');
  child.stdin.end(question);
  const output = await text(child.stdout);
  await ended;

  // The compiler puts a remark before its answer.
  const answer: CompilerAnswer = JSON.parse(output.slice(output.indexOf('{')));
  const errors = answer.errors?.filter(({ severity }) => severity === 'error') ?? [];
  if (errors.length > 0) throw new Error(errors.map(({ formattedMessage }) => formattedMessage).join('\n'));
  return Object.fromEntries(
    Object.values(answer.contracts).flatMap((file) =>
      Object.entries(file).map(([name, { abi, evm }]) => [
        name,
        { abi, bytecode: `0x${evm.bytecode.object}`, deployedBytecode: `0x${evm.deployedBytecode.object}` },
      ]),
    ),
  );
}

type CompilerAnswer = {
  errors?: { severity: string; formattedMessage: string }[];
  contracts: Record<
    string,
    Record<string, { abi: Abi; evm: { bytecode: { object: string }; deployedBytecode: { object: string } } }>
  >;
};
