import type { CardDetails, CardLocation } from '@nembra/card-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { buildSettings } from '~/platform/build-settings';
import {
  type PhoneWalletActivation,
  type PhoneWalletAddress,
  type PhoneWalletCard,
  phoneWallet,
} from '~/platform/phone-wallet';

export const ProvisioningErrorCode = {
  UNKNOWN_ERROR: 'UNKNOWN_ERROR',
  INVALID_CARD_DATA: 'INVALID_CARD_DATA',
  PLATFORM_NOT_SUPPORTED: 'PLATFORM_NOT_SUPPORTED',
} as const;
export type ProvisioningErrorCode = (typeof ProvisioningErrorCode)[keyof typeof ProvisioningErrorCode];

export class ProvisioningError extends Error {
  override readonly name = 'ProvisioningError';

  constructor(
    readonly code: ProvisioningErrorCode,
    message: string,
    options?: { cause?: unknown },
  ) {
    super(message, options);
  }
}

export type ProvisioningResult =
  { status: 'success'; tokenId?: string } | { status: 'canceled' } | { status: 'error'; error?: ProvisioningError };

type Provisioning = { cardDetails: CardDetails; userAddress: PhoneWalletAddress };

/** Requests the data for the phone's wallet from the issuer. */
export class ControllerCardAdapter {
  async getProvisioningData(): Promise<Pick<PhoneWalletCard, 'opaquePaymentCard'>> {
    return EngineHolder.context.CardController.createGoogleWalletProvisioningRequest();
  }
}

/** Adds a card to Google Wallet. */
export class GoogleWalletAdapter {
  readonly walletType = 'google_wallet';

  isAvailable = () => phoneWallet.isAvailable();

  async provisionCard(card: PhoneWalletCard): Promise<ProvisioningResult> {
    const result = await phoneWallet.addCard(card);
    return result.status === 'error' ? { status: 'error', error: unknownProvisioningError() } : result;
  }

  addActivationListener = (listener: (activation: PhoneWalletActivation) => void) => phoneWallet.onActivation(listener);
}

/** Adds the issuer's card to the phone's wallet. The card's secret is only passed on, and not stored. */
export class PushProvisioningService {
  constructor(
    private readonly card: ControllerCardAdapter,
    readonly wallet: GoogleWalletAdapter,
  ) {}

  async initiateProvisioning({ cardDetails, userAddress }: Provisioning): Promise<ProvisioningResult> {
    if (!(await this.wallet.isAvailable())) {
      const text = strings('card.push_provisioning.error_not_supported');
      const error = new ProvisioningError(ProvisioningErrorCode.PLATFORM_NOT_SUPPORTED, text);
      return { status: 'error', error };
    }
    const { opaquePaymentCard } = await this.card.getProvisioningData();
    return this.wallet.provisionCard({
      opaquePaymentCard,
      userAddress,
      network: buildSettings.baanxCardNetwork,
      cardHolderName: userAddress.name,
      lastDigits: cardDetails.lastFour,
    });
  }
}

/** The issuer supports this for cards of the United States only. */
export const getCardProvider = (location: CardLocation | undefined): ControllerCardAdapter | null =>
  location === 'us' ? new ControllerCardAdapter() : null;
export const getWalletProvider = (): GoogleWalletAdapter => new GoogleWalletAdapter();

export function createPushProvisioningService(location: CardLocation | undefined): PushProvisioningService | null {
  const card = getCardProvider(location);
  return card && new PushProvisioningService(card, getWalletProvider());
}

export const unknownProvisioningError = (cause?: unknown) =>
  new ProvisioningError(
    ProvisioningErrorCode.UNKNOWN_ERROR,
    cause instanceof Error ? cause.message : strings('card.push_provisioning.error_unknown'),
    { cause },
  );
