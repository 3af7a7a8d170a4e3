import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { beforeEach, expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { press } from '~/test/gestures';
import { withConfirm } from '~/test/openPayingWallet';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { MoneyNembraCard } from './card/MoneyNembraCard';
import { selectIsCardLinkedToMoneyAccount } from './card/selectMoneyCardState';
import { MONEY_SCREENS } from './routes';
import { MoneyLinkCardSheetTestIds, MoneyNembraCardTestIds } from './testIds';

const SOON = { timeout: 60_000 };
const control = controlWorld(worldUrl);

beforeEach(() => page.viewport(412, 915));

it('names the limit before a card is linked, and the issuer gets no more', async () => {
  const app = await renderFeature(
    withConfirm({ home: () => <MoneyNembraCard mode="link" />, screens: MONEY_SCREENS }),
    testWallets.new,
  );
  const { CardController, RemoteFeatureFlagController } = Engine.context;
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  await expect.poll(() => selectPrimaryMoneyAccount(app.store.getState())?.address, SOON).toBeDefined();
  const [email, password] = [`linker-${Date.now()}@example.com`, 'a long enough password'];
  await control.run('baanx', 'addCardholder', { email, password, region: 'international' });
  await CardController.initiateAuth({ country: 'DE' });
  await CardController.submitCredentials({ type: 'email_password', email, password });
  await CardController.fetchCardHomeData({ force: true });

  await press(MoneyNembraCardTestIds.LINK_BUTTON);
  await expect.element(page.getByTestId(MoneyLinkCardSheetTestIds.DESCRIPTION), SOON).toHaveTextContent('$1,000.00');
  await press(MoneyLinkCardSheetTestIds.CTA_BUTTON);
  const confirm = page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON);
  await expect.element(confirm, SOON).toBeEnabled();
  await confirm.click();
  await expect.poll(() => selectIsCardLinkedToMoneyAccount(app.store.getState()), SOON).toBe(true);
  const [asset] = CardController.state.cardHomeData?.fundingAssets ?? [];
  expect(Number(asset?.spendingCap) * 1.034117).toBeLessThanOrEqual(1000);
}, 150_000);
