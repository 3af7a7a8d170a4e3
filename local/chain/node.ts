import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { createRequire } from 'node:module';
import { createInterface } from 'node:readline';
import { testWallets } from '../wallets';
import { rpc } from './rpc';

/**
 * When blocks are mined: `paced` keeps a payment pending for about a second, `instant` mines one for each
 * transaction, `manual` only on request.
 */
export const blockRhythms = ['paced', 'instant', 'manual'] as const;
export type BlockRhythm = (typeof blockRhythms)[number];

export type ChainNode = {
  url: string;
  setBlocks(rhythm: BlockRhythm): Promise<void>;
  stop(): Promise<void>;
};

/** Starts a node process with a new chain, which mines a block for each transaction. */
export async function startChainNode(chainId: number, { startsAt }: { startsAt?: Date } = {}): Promise<ChainNode> {
  const start = startsAt ? ['--timestamp', String(startsAt.getTime() / 1000)] : [];
  const node = spawn('sh', ['-c', RUN_WITH_KEEPER, findAnvil(), ...nodeArguments(chainId), ...start]);
  const ended = once(node, 'exit');
  ended.then(
    () => node.stdin.end('ended\n'),
    () => {},
  );
  // Ignore write errors after the node has ended by itself.
  node.stdin.on('error', () => {});

  let pace: NodeJS.Timeout | undefined;
  const stop = async () => {
    clearInterval(pace);
    node.kill('SIGKILL');
    await ended;
  };

  const url = await readAddress(node).catch(async (error) => {
    await stop();
    throw new Error(`The node of chain ${chainId} did not start: ${error.message}`);
  });

  return {
    url,
    stop,
    async setBlocks(rhythm) {
      clearInterval(pace);
      await rpc(url, 'evm_setAutomine', [rhythm === 'instant']);
      if (rhythm === 'paced') pace = keepPace(url);
    },
  };
}

const BEAT_MS = 500;
const IDLE_BLOCK_MS = 12_000;

/**
 * Mines transactions after about a second, and sometimes an empty block so that the chain's clock advances. A block
 * every second would take some hundred megabytes a day for each chain.
 */
function keepPace(url: string): NodeJS.Timeout {
  let hadPending = false;
  let lastBlockAt = Date.now();
  const beat = async () => {
    const { pending } = (await rpc(url, 'txpool_status')) as { pending: string };
    const hasPending = Number(pending) > 0;
    if ((hasPending && hadPending) || Date.now() - lastBlockAt > IDLE_BLOCK_MS) {
      await rpc(url, 'evm_mine');
      lastBlockAt = Date.now();
      hadPending = false;
    } else {
      hadPending = hasPending;
    }
  };
  // Ignore errors: if the node has ended, the next request reports it.
  return setInterval(() => beat().catch(() => {}), BEAT_MS);
}

/**
 * A shell script that runs the node, with a second process that kills it when our end of the pipe closes. No node is
 * left behind, even after a crash or a hard kill of this process.
 */
const RUN_WITH_KEEPER = `
  exec 3<&0
  { read -r _ <&3 || kill -9 $$; } >/dev/null 2>&1 &
  exec "$0" "$@" </dev/null 3<&-
`;

function nodeArguments(chainId: number): string[] {
  const settings = {
    port: 0,
    'chain-id': chainId,
    hardfork: 'prague',
    mnemonic: testWallets.manyAccounts.recoveryPhrase,
    accounts: testWallets.manyAccounts.addresses.length,
    color: 'never',
    // Without this option the node writes every old state into the home folder.
    'prune-history': 32,
  };
  return Object.entries(settings).flatMap(([name, value]) => [`--${name}`, String(value)]);
}

function findAnvil(): string {
  const architecture = process.arch === 'x64' ? 'amd64' : process.arch;
  const require = createRequire(createRequire(import.meta.url).resolve('@foundry-rs/anvil/package.json'));
  return require.resolve(`@foundry-rs/anvil-${process.platform}-${architecture}/bin/anvil`);
}

async function readAddress(node: ChildProcess): Promise<string> {
  const { stdout, stderr } = node;
  if (!stdout || !stderr) throw new Error('it has no output');
  let complaint = '';
  stderr.on('data', (text) => {
    complaint = `${complaint}${text}`.slice(-2000);
  });
  return await new Promise((resolve, reject) => {
    node.once('error', reject);
    node.once('exit', (code) => reject(new Error(complaint.trim() || `it ended with code ${code}`)));
    const lines = createInterface({ input: stdout });
    lines.on('line', (line) => {
      const address = /^Listening on (\S+)/.exec(line)?.[1];
      if (!address) return;
      lines.close();
      // Keep reading the output: a full pipe would block the node.
      stdout.resume();
      resolve(`http://${address}`);
    });
  });
}
