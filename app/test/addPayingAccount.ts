import type { Hex } from '@nembra/primitives';
import type { AddTransactionOptions, TransactionParams } from '@nembra/transaction-controller';
import { tokens } from 'local-world/addresses';
import { erc20Abi, parseEther, parseUnits } from 'viem';
import { generatePrivateKey, privateKeyToAddress } from 'viem/accounts';
import { QXM_ORIGIN } from '~/constants/origins';
import { Engine } from '~/core/Engine';
import { startScreening } from '~/core/SecurityAlerts';
import { addTransaction } from '~/util/transaction-controller';
import { connect } from './connect';
import { mintToken } from './mintToken';

/**
 * Adds a new account to the open wallet, and funds it on the page's local chain with 100 of each token and `coins` ETH.
 */
export async function addPayingAccount({ coins = '2.5' }: { coins?: string } = {}) {
  const chain = connect(1);
  const privateKey = generatePrivateKey();
  const from = privateKeyToAddress(privateKey);
  await chain.setBalance({ address: from, value: parseEther(coins) });
  const mint = (address: Hex, amount: bigint, to: Hex = from, on = chain) => mintToken(on, { address, to, amount });
  for (const { address, decimals } of [tokens.dollar, tokens.ticket]) await mint(address, parseUnits('100', decimals));
  // Import the account after funding it: the wallet reads its balance immediately, and keeps it until the next poll.
  await Engine.context.KeyringController.importAccountWithStrategy('privateKey', [privateKey]);

  /** Checks and adds a transaction like the send flow, or like a site if there is an origin. */
  function ask(
    params: Omit<TransactionParams, 'from'>,
    { origin = QXM_ORIGIN, ...options }: Partial<AddTransactionOptions> = {},
  ) {
    const txParams = { from, ...params };
    const request = { method: 'eth_sendTransaction', origin, params: [txParams] };
    const { securityAlertId } = startScreening(request, { chainId: '0x1', txParams });
    return addTransaction(txParams, {
      networkClientId: 'mainnet',
      origin,
      isInternal: origin === QXM_ORIGIN,
      securityAlertResponse: { securityAlertId },
      ...options,
    });
  }

  const readTokenBalance = (address: Hex, owner: Hex, on = chain) =>
    on.readContract({ address, abi: erc20Abi, functionName: 'balanceOf', args: [owner] });

  return { chain, connect, from, ask, mint, readTokenBalance };
}
