/*
 * Uses a test site in the wallet's browser to install two Moxels, and reads from the site's
 * outcome line what each request came to. The first one keeps a form entry over a restart. The
 * second is let loose and must get nothing, after which the site can still connect and pay. State
 * runs from the dialog to the wallet's disk and back to the site, so the order of form, pause and
 * reload matters.
 */
import { testWallets } from 'local-world';
import { expect, it } from 'vitest';
import {
  MoxelDialogSelectorsIDs as Dialog,
  MoxelInsightsSelectorsIDs as Insights,
  MoxelInstallSelectorsIDs as Install,
} from '~/components/UI/Moxels/testIds';
import { ConnectAccountBottomSheetSelectorsIDs as Connect } from '~/screens/Permissions/testIds';
import { browserScreen } from '../drivers/browser';
import { confirmScreen } from '../drivers/confirm';
import { loginScreen } from '../drivers/login';
import { menuScreen } from '../drivers/menu';
import { setStage } from '../support/openApp';

const PATIENT = { timeout: 60_000 };
const wallet = testWallets.funded;

it('installs a Moxel from a site, keeps what it was told over a restart, and stays usable beside a hostile one', async () => {
  const { openPhone } = await setStage();
  const page = await openPhone({ wallet });
  page.setDefaultTimeout(PATIENT.timeout);
  const [browser, confirm] = [browserScreen(page), confirmScreen(page)];
  const { site } = browser;
  // Polls, because the site writes its answer some time after the press that asked for it.
  const says = (text: string) => expect.poll(() => site.locator('#outcome').innerText(), PATIENT).toContain(text);
  const press = (name: string) => site.getByRole('button', { name, exact: true }).click();
  const open = async () => {
    await menuScreen(page).open();
    await menuScreen(page).choose('BROWSER');
  };
  // The three approvals come one after the other, and the site has its answer only after the last,
  // so callers check the outcome themselves.
  const install = async (name: string) => {
    await press(name);
    await page.getByTestId(Install.CONNECT).click();
    await page.getByTestId(Install.APPROVE).click();
    await page.getByTestId(Install.OK).click();
  };

  await open();
  await install('Install Sampler');
  await says('Sampler is in your wallet');
  await press('Fill in its form');
  await page.getByRole('textbox', { name: 'Your name' }).fill('Ada');
  await page.getByRole('button', { name: 'Greet me' }).click();
  await page.getByText('Hello, Ada').waitFor();
  await page.getByTestId('default-moxel-footer-button').click();
  await says('"name":"Ada"');
  // Opens the form again and leaves it open, so that the reload happens with a dialog on the
  // screen.
  await press('Fill in its form');
  await page.getByTestId(Dialog.CONTAINER).waitFor();
  // A Moxel's state is written to the disk a moment after its last change.
  await page.waitForTimeout(1_500);

  // After a restart the dialog is gone, and nothing covers the login screen.
  await page.reload();
  await loginScreen(page).waitFor();
  // The count does not wait, so it is taken once the login screen has appeared.
  expect(await page.getByTestId(Dialog.CONTAINER).count()).toBe(0);
  await loginScreen(page).unlock(wallet.password);
  await open();
  await press('Fill in its form');
  // Nothing is typed this time, so the name "Ada" that the site receives can only come from the
  // stored state.
  await page.getByTestId('default-moxel-footer-button').click();
  await says('"name":"Ada"');

  await install('Install Lucky Gas');
  await says('Lucky Gas is in your wallet');
  await press('Let it loose');
  await says('It has got nothing');
  await press('Connect');
  await page.getByTestId(Connect.CONNECT_BUTTON).click();
  await says('Connected to Lumarin');
  await press('Pay');
  await confirm.waitFor();
  // The insights of both Moxels must appear beside the payment. "eip155:1" is the chain id of
  // Ethereum in the CAIP-2 form.
  await page.getByTestId(Insights.INSIGHT).filter({ hasText: 'Sampler' }).getByText('eip155:1').waitFor();
  await page.getByTestId(Insights.INSIGHT).filter({ hasText: 'Lucky Gas' }).waitFor();
  // The payment must still go through with both Moxels installed.
  await confirm.confirm();
  await says('Paid 0.01 ETH');
});
