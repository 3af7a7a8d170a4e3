import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { describe, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { EngineHolder } from '~/core/Engine/holder';
import { simulatedPhone } from '~/platform/simulated-phone';
import { button } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { AddToWalletRow } from './AddToWalletRow';
import { buildCardholderName, buildProvisioningUserAddress } from './cardholder';

const control = controlWorld(worldUrl);
const password = 'a password for one card';

async function signIn() {
  const email = 'us@wallet.example';
  await control.run('baanx', 'addCardholder', { email, password, region: 'us' });
  const { CardController } = EngineHolder.context;
  // On a busy machine the first answers take longer than the wallet waits.
  await vi.waitFor(() => CardController.initiateAuth({ country: 'US' }), 60_000);
  await CardController.submitCredentials({ type: 'email_password', email, password });
  await CardController.fetchCardHomeData({ force: true });
  return CardController.state.cardHomeData!.card!.lastFour;
}

it('adds the card to the phone’s wallet when its owner agrees, and then no longer offers it', async () => {
  await renderFeature({ home: AddToWalletRow }, testWallets.new);
  const lastFour = await signIn();
  simulatedPhone.set({ owner: 'refuses' });
  await button('Add to Google Wallet').click();
  await expect.element(page.getByText(/didn’t take your card/)).toBeVisible();
  simulatedPhone.set({ owner: 'accepts' });
  await page.getByText('Add to Google Wallet').click();
  await expect.poll(() => simulatedPhone.settings.walletCards).toEqual([lastFour]);
  await expect.element(page.getByText('Add to Google Wallet')).not.toBeInTheDocument();
});

describe('the data of a cardholder for the phone’s wallet', () => {
  const home = { addressLine1: '1 Main St', city: 'Austin', zip: '73301', usState: 'TX' };

  it.each([
    [{ firstName: ' José ', lastName: "O'Neil" }, 'Jose ONeil'],
    [{ lastName: 'Ng' }, 'Ng'],
    [{ firstName: '李' }, 'Card Holder'],
    [{}, 'Card Holder'],
  ])('names %j as "%s"', (user, name) => expect(buildCardholderName(user)).toBe(name));

  it('contains the home address and the phone number without separators', () => {
    const user = { ...home, phoneNumber: '(512) 555-0100', phoneCountryCode: '+1' };
    expect(buildProvisioningUserAddress(user, 'Ada')).toMatchObject({
      locality: 'Austin',
      phoneNumber: '+15125550100',
    });
    expect(buildProvisioningUserAddress({ ...user, zip: null }, 'Ada')).toBeUndefined();
  });
});
