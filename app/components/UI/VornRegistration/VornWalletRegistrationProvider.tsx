import type { VornReferralProfile } from '@nembra/vorn-protocol';
import { useQueryClient } from '@tanstack/react-query';
import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';
import { useSelector } from 'react-redux';
import type { TextKey } from '~/locales/i18n';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { getErrorKey, isVornDistribution, isVornRegistered, registerVornWallet, signVornMessage } from '~/util/vorn';
import { useStoredVornProfile } from './useStoredVornProfile';
import { dependsOnPolicy, inviterPolicyQuery, useVornInviterPolicy } from './useVornInviterPolicy';

export type VornWalletRegistration = {
  wallet?: string;
  status: 'checking' | 'ready' | 'submitting' | 'unregistered';
  profile?: VornReferralProfile;
  /**
   * Registers the wallet; an empty text means without an inviter. Resolves to the text key of the error, if there is
   * one.
   */
  submit(inviter: string): Promise<TextKey | undefined>;
};

const NOTHING_TO_REGISTER: VornWalletRegistration = { status: 'ready', submit: async () => undefined };
const Context = createContext(NOTHING_TO_REGISTER);

export const useVornWalletRegistrationContext = () => useContext(Context);

/** Provides whether the selected wallet is registered. This is read from the phone's storage, so it works offline. */
export function VornWalletRegistrationProvider({ children }: { children: ReactNode }) {
  const queryClient = useQueryClient();
  const account = useSelector(selectSelectedAccountGroupEvmInternalAccount);
  const wallet = isVornDistribution() ? account?.address : undefined;
  const { isLoaded, profile } = useStoredVornProfile(wallet);
  // With basic functionality off, only a VORN page asks the back end. Its answer is shared through the query cache.
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const { data: policy } = useVornInviterPolicy({ enabled: mayAsk && dependsOnPolicy(profile) });
  const [submitting, setSubmitting] = useState<readonly string[]>([]);

  const registration = useMemo((): VornWalletRegistration => {
    if (!wallet) return NOTHING_TO_REGISTER;
    const submit = async (inviter: string) => {
      setSubmitting((wallets) => [...wallets, wallet]);
      try {
        const currentPolicy = await queryClient.fetchQuery(inviterPolicyQuery);
        await registerVornWallet({ wallet, inviter, policy: currentPolicy, signMessage: signVornMessage });
        return undefined;
      } catch (error) {
        return getErrorKey(error);
      } finally {
        setSubmitting((wallets) => wallets.filter((other) => other !== wallet));
      }
    };
    if (!isLoaded) return { wallet, status: 'checking', submit };
    if (isVornRegistered(profile, policy)) return { wallet, status: 'ready', profile, submit };
    return { wallet, status: submitting.includes(wallet) ? 'submitting' : 'unregistered', submit };
  }, [wallet, isLoaded, profile, policy, submitting, queryClient]);

  return <Context value={registration}>{children}</Context>;
}
