import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { RegistrationCheck } from './RegistrationCheck';
import { RegistrationForm } from './RegistrationForm';
import { dependsOnPolicy, useVornInviterPolicy } from './useVornInviterPolicy';
import { useVornWalletRegistrationContext } from './VornWalletRegistrationProvider';

/**
 * Shows a VORN page only to registered wallets. Use it for VORN pages only: when the back end fails, the content is
 * blocked.
 */
export function VornWalletRegistrationGate({ children, allowed = false }: { children: ReactNode; allowed?: boolean }) {
  const navigation = useNavigation();
  const { wallet, status, profile, submit } = useVornWalletRegistrationContext();
  useVornInviterPolicy({ enabled: dependsOnPolicy(profile) });
  if (allowed || !wallet || status === 'ready') return children;

  const onBack = navigation.canGoBack() ? navigation.goBack : undefined;
  if (status === 'checking') return <RegistrationCheck onBack={onBack} />;
  return (
    <RegistrationForm
      key={wallet}
      wallet={wallet}
      isSubmitting={status === 'submitting'}
      submit={submit}
      onBack={onBack}
    />
  );
}
