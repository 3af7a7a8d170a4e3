import { isSameAddress } from '@nembra/primitives';
import type { GasFeeToken, SimulatedLog } from '@nembra/transaction-controller';
import { type Address, erc20Abi, type Hex, parseEventLogs, toHex } from 'viem';
import { accountOf } from '../../chain/keys';
import { stablecoins, tokens } from '../../chain/tokens';
import type { Surroundings } from '../backend';
import { createPrices } from '../prices';
import { createOffers } from './createOffers';

const ETHER = 10n ** 18n;
const MONAD_CHAIN_ID = 143;
const ETHER_ASSET = 'eip155:1/slip44:60';
/** The extra gas for redeeming a delegation, upgrading the account and transferring the fee. */
const OVERHEAD_GAS = 260_000n;
const TRANSFER_GAS = 65_000n;

type GasWays = { gasIncluded: boolean; gasIncluded7702: boolean };
type GasInToken = { chainId: number; token: Address; decimals: number; gas: bigint };

/** Prices the relays' services in tokens, and checks that a call pays its fee. */
export function createFeeDesk(world: Surroundings) {
  const prices = world.use(createPrices);
  const offers = world.use(createOffers);
  const collector = accountOf('fee collector').address;
  const acceptedTokens = new Map<number, Set<Address>>([
    [1, new Set([tokens.dollar.address, stablecoins.usdc.address])],
  ]);
  const sponsoredChains = new Set([MONAD_CHAIN_ID]);

  /** The number of token units worth one ether. A token without a price counts as one dollar. */
  const unitsPerEther = (chainId: number, address: Address, decimals: number) => {
    const dollars = prices.dollarsOf(`eip155:${chainId}/erc20:${address}`) ?? 1;
    const etherDollars = prices.dollarsOf(ETHER_ASSET) ?? 1;
    return (BigInt(Math.round((etherDollars / dollars) * 1e6)) * 10n ** BigInt(decimals)) / 1_000_000n;
  };
  const readPrice = async (chainId: number) => {
    const { baseFeePerGas } = await world.chain(chainId).getBlock();
    return { baseFee: baseFeePerGas ?? 0n, tip: 1_000_000_000n };
  };

  /** The fee in a token for a call that needs `gas`, with the relay's own gas included. */
  const priceGas = async ({ chainId, token, decimals, gas }: GasInToken) => {
    const { baseFee, tip } = await readPrice(chainId);
    const feeWei = (gas + OVERHEAD_GAS) * (baseFee + tip) * 2n;
    return {
      amount: (feeWei * unitsPerEther(chainId, token, decimals)) / ETHER + 1n,
      maxFeePerGas: baseFee * 2n + tip,
      maxPriorityFeePerGas: tip,
    };
  };

  return {
    collector,
    priceGas,
    /** Reduces the wallet's ways to pay gas out of a trade to those that the chain's relays support. */
    findWays: (chainId: number, { gasIncluded, gasIncluded7702 }: GasWays): GasWays => ({
      gasIncluded: gasIncluded && Boolean(offers.get(chainId)?.sendBundle),
      gasIncluded7702: gasIncluded7702 && Boolean(offers.get(chainId)?.relayTransactions),
    }),
    accepts: (chainId: number, token: string) =>
      [...(acceptedTokens.get(chainId) ?? [])].some((accepted) => isSameAddress(accepted, token)),
    accept(chainId: number, token: Address): void {
      acceptedTokens.set(chainId, (acceptedTokens.get(chainId) ?? new Set()).add(token));
    },
    setSponsored(chainId: number, isSponsored: boolean): void {
      if (isSponsored) sponsoredChains.add(chainId);
      else sponsoredChains.delete(chainId);
    },
    isSponsored: (chainId: number) => sponsoredChains.has(chainId),

    /** The tokens that an account can pay the fee with, for a call that needs `gas`. */
    async quote({ chainId, from, gas }: { chainId: number; from: Address; gas: bigint }): Promise<GasFeeToken[]> {
      const chain = world.chain(chainId);
      const quotes = [...(acceptedTokens.get(chainId) ?? [])].map(async (address): Promise<GasFeeToken | undefined> => {
        const contract = { address, abi: erc20Abi } as const;
        const [balance, decimals, symbol] = await Promise.all([
          chain.readContract({ ...contract, functionName: 'balanceOf', args: [from] }),
          chain.readContract({ ...contract, functionName: 'decimals' }),
          chain.readContract({ ...contract, functionName: 'symbol' }),
        ]);
        if (balance === 0n) return undefined;
        const units = unitsPerEther(chainId, address, decimals);
        const { amount, maxFeePerGas, maxPriorityFeePerGas } = await priceGas({
          chainId,
          token: address,
          decimals,
          gas,
        });
        return {
          tokenAddress: address,
          symbol,
          decimals,
          amount: toHex(amount),
          balance: toHex(balance),
          rateWei: toHex((ETHER * 10n ** BigInt(decimals)) / units),
          recipient: collector,
          gas: toHex(gas),
          gasTransfer: toHex(TRANSFER_GAS),
          maxFeePerGas: toHex(maxFeePerGas),
          maxPriorityFeePerGas: toHex(maxPriorityFeePerGas),
        };
      });
      return (await Promise.all(quotes)).filter((quote) => quote !== undefined);
    },

    /** Whether the logs of a simulation show that the fee collector receives the gas cost. */
    async isPaid({ chainId, gas, logs }: { chainId: number; gas: bigint; logs: SimulatedLog[] }): Promise<boolean> {
      if (sponsoredChains.has(chainId)) return true;
      const { baseFee, tip } = await readPrice(chainId);
      const accepted = acceptedTokens.get(chainId) ?? new Set<Address>();
      const transfers = parseEventLogs({ abi: erc20Abi, eventName: 'Transfer', logs: logs as never[] });
      let paidWei = 0n;
      for (const log of transfers as unknown as { address: Hex; args: { to: Address; value: bigint } }[]) {
        const token = [...accepted].find((address) => address.toLowerCase() === log.address.toLowerCase());
        if (!token || log.args.to.toLowerCase() !== collector.toLowerCase()) continue;
        const decimals = await world
          .chain(chainId)
          .readContract({ address: token, abi: erc20Abi, functionName: 'decimals' });
        paidWei += (log.args.value * ETHER) / unitsPerEther(chainId, token, decimals);
      }
      return paidWei >= gas * (baseFee + tip);
    },
  };
}
