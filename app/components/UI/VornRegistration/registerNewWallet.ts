import { ToastSeverity, toast } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import {
  getErrorKey,
  getVornInviterPolicy,
  registerVornWallet,
  signVornMessage,
  type VornInviterPolicy,
} from '~/util/vorn';

type NewWallet = { wallet: string; inviter: string; policy?: VornInviterPolicy };

/**
 * Registers a newly created wallet. Never throws: after an error the home and the menu offer the registration again.
 */
export async function registerNewWallet({ wallet, inviter, policy }: NewWallet): Promise<void> {
  // Without known rules, registering without an inviter could place the wallet at the root for good.
  if (!policy && !inviter) return;
  try {
    const knownPolicy = policy ?? (await getVornInviterPolicy());
    await registerVornWallet({ wallet, inviter, policy: knownPolicy, signMessage: signVornMessage });
  } catch (error) {
    toast({
      title: strings('vorn_registration.not_yet'),
      description: strings(getErrorKey(error)),
      severity: ToastSeverity.Warning,
    });
  }
}
