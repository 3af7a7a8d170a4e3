import { testWallets } from 'local-world/wallets';
import { expect, it } from 'vitest';
import { selectSelectedAccountGroupInternalAccounts } from '~/selectors/accountTreeController';
import { startSignedInWallet } from '~/test/startWallet';

it('opens a ready wallet', async () => {
  const wallet = await startSignedInWallet();
  expect(selectSelectedAccountGroupInternalAccounts(wallet.store.getState())[0]?.address).toBe(
    testWallets.funded.addresses[0],
  );
  await wallet.stop();
});
