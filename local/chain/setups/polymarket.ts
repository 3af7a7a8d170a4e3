/*
 * Sets up the predictions venue in three stages: it writes code directly for contracts without a
 * constructor, places the two others, and then appoints the keeper account on five of them. The
 * appointments come last because they are calls to code that must already be there.
 */
import { readContract } from '../contracts';
import type { FreshChain } from '../FreshChain';
import { accountOf } from '../keys';
import { POLYMARKET_KEEPER, polymarketContracts } from '../polymarketContracts';

/**
 * Maps keys of polymarketContracts to contract names. Both exchanges run the same code at
 * different addresses.
 */
const WITHOUT_CONSTRUCTOR = {
  onRamp: 'OnRamp',
  offRamp: 'OffRamp',
  outcomeTokens: 'OutcomeTokens',
  exchange: 'Exchange',
  negRiskExchange: 'Exchange',
  permit2: 'Permit2',
  safeFactory: 'SafeFactory',
  safeMasterCopy: 'Safe',
  multiSend: 'MultiSend',
  depositWalletFactory: 'DepositWalletFactory',
  depositWalletBeacon: 'DepositWalletBeacon',
} as const;

/**
 * Each entry must also be a key of WITHOUT_CONSTRUCTOR, where the appointment looks up its
 * contract name.
 */
const KEPT = ['outcomeTokens', 'exchange', 'negRiskExchange', 'safeFactory', 'depositWalletFactory'] as const;

export async function lay(chain: FreshChain): Promise<void> {
  await Promise.all(
    Object.entries(WITHOUT_CONSTRUCTOR).map(async ([place, name]) => {
      const { deployedBytecode } = await readContract(`polymarket/${name}`);
      const address = polymarketContracts[place as keyof typeof WITHOUT_CONSTRUCTOR];
      // A normally deployed contract starts at nonce 1, so the nonce is set along with the code.
      // The addresses of contracts made with CREATE depend on it.
      await Promise.all([
        chain.rpc('anvil_setCode', [address, deployedBytecode]),
        chain.rpc('anvil_setNonce', [address, '0x1']),
      ]);
    }),
  );
  const { negRiskAdapter, depositWalletImplementation } = polymarketContracts;
  await chain.place({ contract: 'polymarket/NegRiskAdapter', address: negRiskAdapter });
  await chain.place({ contract: 'polymarket/DepositWallet', address: depositWalletImplementation });

  const args = [accountOf(POLYMARKET_KEEPER).address];
  for (const place of KEPT) {
    const contract = `polymarket/${WITHOUT_CONSTRUCTOR[place]}`;
    await chain.write({ contract, address: polymarketContracts[place], functionName: 'appoint', args });
  }
}
