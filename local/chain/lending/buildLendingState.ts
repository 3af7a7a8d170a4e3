import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { posix } from 'node:path';
import { gunzipSync, gzipSync } from 'node:zlib';
import type { Abi, Address, Hex } from 'viem';
import { parseUnits } from 'viem/utils';
import { FreshChain } from '../FreshChain';
import { localAddress } from '../keys';
import {
  BORROWED_BY_OTHERS,
  LENDING_CONFIGURATOR,
  LENDING_POOL,
  LENDING_REGISTRY,
  LENT_BY_OTHERS,
  type LentToken,
  lentTokens,
} from '../lendingPlaces';
import { startChainNode } from '../node';
import { lay as layBasics } from '../setups/basics';
import { BANK } from '../tokens';

const require = createRequire(import.meta.url);

/** A date in the past: the pool refuses blocks older than the last one that it has seen. */
const FOUNDED_AT = new Date('2024-01-01');

/** Leaves blocks out of the state, so that loading it keeps the chain's own blocks. */
const WITHOUT_BLOCKS = { block: null, best_block_number: null, blocks: [], transactions: [], historical_states: null };

const VARIABLE_RATE = 2;
const NOBODY = '0x0000000000000000000000000000000000000000';

/**
 * Sets up a chain's lending pool on a separate node, and returns the state for "anvil_loadState". The setup takes
 * seconds, and its transactions would otherwise be in the chain's history.
 */
export async function buildLendingState(chainId: number): Promise<Hex> {
  const node = await startChainNode(chainId, { startsAt: FOUNDED_AT });
  try {
    const chain = new FreshChain(chainId, node.url);
    await layBasics(chain);
    const before = await readAccounts(chain);
    const reserves = lentTokens[chainId] ?? [];
    await foundPool(chain);
    for (const { token } of reserves) {
      await chain.place({
        contract: 'Token',
        address: token.address,
        args: [token.name, token.symbol, token.decimals],
      });
    }
    await openReserves(chain, reserves);
    const accounts = await readAccounts(chain);
    // Leave out what the chain already has: its basic contracts and the lent tokens.
    const known = [NOBODY, ...Object.keys(before), ...reserves.map(({ token }) => token.address.toLowerCase())];
    const founded = Object.entries(accounts).filter(([address]) => !known.includes(address));
    const state = { ...WITHOUT_BLOCKS, accounts: Object.fromEntries(founded) };
    return `0x${gzipSync(JSON.stringify(state)).toString('hex')}`;
  } finally {
    await node.stop();
  }
}

async function foundPool(chain: FreshChain): Promise<void> {
  const registry = await readArtifact('protocol/configuration/PoolAddressesProvider');
  await chain.place({ contract: registry, address: LENDING_REGISTRY, args: ['Local', BANK] });
  const register = (functionName: string, address: Address) =>
    chain.write({ contract: registry, address: LENDING_REGISTRY, functionName, args: [address] });
  const place = async (path: string, args: unknown[] = [LENDING_REGISTRY]) => {
    const contract = await readArtifact(path);
    const address = partAddress(posix.basename(path));
    await chain.place({ contract, address, args });
    return { contract, address };
  };

  await register('setACLAdmin', BANK);
  const guard = await place('protocol/configuration/ACLManager');
  await register('setACLManager', guard.address);
  await chain.write({ ...guard, functionName: 'addPoolAdmin', args: [BANK] });
  await register('setPriceOracle', (await place('mocks/oracle/PriceOracle', [])).address);

  for (const library of LIBRARIES) await place(`protocol/libraries/logic/${library}`, []);
  await register('setPoolImpl', (await place('protocol/pool/Pool')).address);
  await register('setPoolConfiguratorImpl', (await place('protocol/pool/PoolConfigurator', [])).address);
  for (const token of ['AToken', 'StableDebtToken', 'VariableDebtToken']) {
    await place(`protocol/tokenization/${token}`, [LENDING_POOL]);
  }
  const rays = [0.9, 0, 0.06, 0.6, 0.005, 0.6, 0.01, 0.08, 0.2].map((share) => parseUnits(String(share), 27));
  await place('protocol/pool/DefaultReserveInterestRateStrategy', [LENDING_REGISTRY, ...rays]);
}

const LIBRARIES = [
  'BorrowLogic',
  'BridgeLogic',
  'ConfiguratorLogic',
  'EModeLogic',
  'FlashLoanLogic',
  'LiquidationLogic',
  'PoolLogic',
  'SupplyLogic',
];

async function openReserves(chain: FreshChain, reserves: readonly LentToken[]): Promise<void> {
  const configurator = {
    contract: await readArtifact('protocol/pool/PoolConfigurator'),
    address: LENDING_CONFIGURATOR,
  };
  const pool = { contract: await readArtifact('protocol/pool/Pool'), address: LENDING_POOL };
  const oracle = { contract: await readArtifact('mocks/oracle/PriceOracle'), address: partAddress('PriceOracle') };
  const described = reserves.map(({ token, receipt }) => ({
    aTokenImpl: partAddress('AToken'),
    stableDebtTokenImpl: partAddress('StableDebtToken'),
    variableDebtTokenImpl: partAddress('VariableDebtToken'),
    underlyingAssetDecimals: token.decimals,
    interestRateStrategyAddress: partAddress('DefaultReserveInterestRateStrategy'),
    underlyingAsset: token.address,
    treasury: localAddress('treasury of the lending pool'),
    incentivesController: NOBODY,
    aTokenName: receipt.name,
    aTokenSymbol: receipt.symbol,
    variableDebtTokenName: `${receipt.name} variable debt`,
    variableDebtTokenSymbol: `variableDebt${token.symbol}`,
    stableDebtTokenName: `${receipt.name} stable debt`,
    stableDebtTokenSymbol: `stableDebt${token.symbol}`,
    params: '0x',
  }));
  await chain.write({ ...configurator, functionName: 'initReserves', args: [described] });

  for (const { token } of reserves) {
    const configure = (functionName: string, ...args: unknown[]) =>
      chain.write({ ...configurator, functionName, args: [token.address, ...args] });
    await configure('configureReserveAsCollateral', 8000n, 8500n, 10_500n);
    await configure('setReserveBorrowing', true);
    await configure('setReserveFactor', 1000n);
    // Prices are in dollars with eight decimals.
    await chain.write({ ...oracle, functionName: 'setAssetPrice', args: [token.address, 10n ** 8n] });

    // Add lenders and borrowers: without borrowers, lending would earn nothing.
    const [lent, borrowed] = [LENT_BY_OTHERS, BORROWED_BY_OTHERS].map((whole) =>
      parseUnits(`${whole}`, token.decimals),
    );
    await chain.mint({ token, to: BANK, amount: `${LENT_BY_OTHERS}` });
    const approval = { contract: 'Token', address: token.address, functionName: 'approve', args: [LENDING_POOL, lent] };
    await chain.write(approval);
    await chain.write({ ...pool, functionName: 'supply', args: [token.address, lent, BANK, 0] });
    const loan = [token.address, borrowed, VARIABLE_RATE, 0, BANK];
    await chain.write({ ...pool, functionName: 'borrow', args: loan });
  }
}

function partAddress(contract: string): Address {
  return localAddress(`${contract} of the lending pool`);
}

/** Reads a contract of the pool and links it to its libraries. */
async function readArtifact(path: string): Promise<{ abi: Abi; bytecode: Hex }> {
  const file = `@aave/core-v3/artifacts/contracts/${path}.sol/${posix.basename(path)}.json`;
  const { abi, bytecode, linkReferences }: Artifact = JSON.parse(await readFile(require.resolve(file), 'utf8'));
  const code = Buffer.from(bytecode.slice(2).replaceAll(/__\$\w+\$__/g, '0'.repeat(40)), 'hex');
  for (const [library, places] of Object.values(linkReferences).flatMap(Object.entries<Place[]>)) {
    for (const { start, length } of places) code.write(partAddress(library).slice(2), start, length, 'hex');
  }
  return { abi, bytecode: `0x${code.toString('hex')}` };
}

type Place = { start: number; length: number };
type Artifact = { abi: Abi; bytecode: Hex; linkReferences: Record<string, Record<string, Place[]>> };

async function readAccounts(chain: FreshChain): Promise<object> {
  const dump = String(await chain.rpc('anvil_dumpState'));
  return JSON.parse(gunzipSync(Buffer.from(dump.slice(2), 'hex')).toString()).accounts;
}
