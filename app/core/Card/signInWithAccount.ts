import type { CardAuthResult, CardAuthSession, CardCredentials } from '@nembra/card-controller';
import { stringToHex } from 'viem';
import { EngineHolder } from '~/core/Engine/holder';

/** Signs the text of an issuer's sign-in, which its provider has read: it signs this account in, and does nothing else. */
export async function signForCard({ currentStep }: CardAuthSession, address: string): Promise<CardCredentials> {
  if (currentStep.type !== 'siwe') throw new Error('This card issuer takes no signature');
  const data = stringToHex(currentStep.message);
  const signature = await EngineHolder.context.KeyringController.signPersonalMessage({ from: address, data });
  return { type: 'siwe', signature };
}

/** Signs in to an issuer that knows its cardholders by an account of the wallet. A first sign-in makes one of them. */
export async function signInWithAccount(who: { country: string; address: string }): Promise<CardAuthResult> {
  const { CardController } = EngineHolder.context;
  const session = await CardController.initiateAuth({ country: who.country, account: who });
  return CardController.submitCredentials(await signForCard(session, who.address));
}
