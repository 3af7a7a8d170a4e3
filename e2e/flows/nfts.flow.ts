/*
 * Lets a wallet find an NFT, sends it to a friend, and checks the new owner on the chain. Then it
 * looks for the gift in the activity, where the picture must still show although the wallet no
 * longer owns the item. The search has to be allowed first, since the item is opened from what it
 * finds.
 */
import { connectToChain, testWallets } from 'local-world';
import { collections } from 'local-world/addresses';
import { erc721Abi } from 'viem';
import { expect, it } from 'vitest';
import { NftMediaTestIds } from '~/components/UI/NftMedia/testIds';
import { activityScreen } from '../drivers/activity';
import { confirmScreen } from '../drivers/confirm';
import { loginScreen } from '../drivers/login';
import { nftsScreen } from '../drivers/nfts';
import { sendRecipientScreen } from '../drivers/send';
import { setStage } from '../support/openApp';

const wallet = testWallets.funded;
/**
 * Skips the first address and takes the second one of the other test wallet.
 */
const [, FRIEND] = testWallets.manyAccounts.addresses;
const PATIENT = { timeout: 30_000 };

it('finds an NFT, gives it away, and remembers its picture', async () => {
  const { world, openPhone } = await setStage();
  const page = await openPhone({ wallet, isLocked: true });
  page.setDefaultTimeout(PATIENT.timeout);
  await loginScreen(page).unlock(wallet.password);
  const nfts = nftsScreen(page);
  await nfts.open();
  await nfts.allowSearch();
  await nfts.item('87').click();
  await nfts.details.getByTestId(NftMediaTestIds.PICTURE).waitFor();
  await nfts.send();
  const recipient = sendRecipientScreen(page);
  await recipient.type(FRIEND);
  await recipient.review();
  const confirm = confirmScreen(page);
  await expect.poll(confirm.readAmount, PATIENT).toContain('Tide 87');
  await confirm.confirm();

  const { address } = collections.horizons;
  // Asks the contract itself, so the check does not depend on what the app believes. It is polled
  // because the transfer takes a moment to be mined.
  const readOwner = () =>
    connectToChain({ worldUrl: world.url, chainId: 1 }).readContract({
      address,
      abi: erc721Abi,
      functionName: 'ownerOf',
      args: [87n],
    });
  // viem returns addresses in checksummed form, so this plain comparison needs the friend's
  // address in the same form.
  await expect.poll(readOwner, PATIENT).toBe(FRIEND);
  const activity = activityScreen(page);
  await activity.open();
  const gift = activity.row('Horizons').first();
  await gift.getByTestId(NftMediaTestIds.PICTURE).waitFor();
  await gift.click();
});
