import type { CardAuthResult } from '@nembra/card-controller';
import { stringToHex } from 'viem';
import { EngineHolder } from '~/core/Engine/holder';

/** Signs in to an issuer that knows its cardholders by an account of the wallet. A first sign-in makes one of them. */
export async function signInWithAccount({
  country,
  address,
}: {
  country: string;
  address: string;
}): Promise<CardAuthResult> {
  const { CardController, KeyringController } = EngineHolder.context;
  // The issuer's text has been read: it signs this account in for the card, and does nothing else.
  const { currentStep } = await CardController.initiateAuth({ country, account: { address } });
  if (currentStep.type !== 'siwe') throw new Error('This card issuer takes no signature');
  const signature = await KeyringController.signPersonalMessage({
    from: address,
    data: stringToHex(currentStep.message),
  });
  return CardController.submitCredentials({ type: 'siwe', signature });
}
