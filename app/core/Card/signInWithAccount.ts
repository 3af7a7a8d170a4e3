import type { CardAuthResult, CardAuthSession, CardCredentials } from '@nembra/card-controller';
import { stringToHex } from 'viem';
import { EngineHolder } from '~/core/Engine/holder';

/** Signs the issuer's sign-in text. Its provider has checked that the text only signs in this account. */
export async function signForCard({ currentStep }: CardAuthSession, address: string): Promise<CardCredentials> {
  if (currentStep.type !== 'siwe') throw new Error('This card issuer takes no signature');
  const data = stringToHex(currentStep.message);
  const signature = await EngineHolder.context.KeyringController.signPersonalMessage({ from: address, data });
  return { type: 'siwe', signature };
}

/**
 * Signs in to an issuer that identifies cardholders by an account of the wallet. The first sign-in creates the
 * cardholder.
 */
export async function signInWithAccount(who: { country: string; address: string }): Promise<CardAuthResult> {
  const { CardController } = EngineHolder.context;
  const session = await CardController.initiateAuth({ country: who.country, account: who });
  return CardController.submitCredentials(await signForCard(session, who.address));
}
