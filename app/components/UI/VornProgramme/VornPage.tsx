import { Skeleton, TabEmptyState, Text, useTailwind } from '@nembra/design-system';
import type { Hex } from '@nembra/primitives';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { VornWalletRegistrationGate } from '~/components/UI/VornRegistration';
import { useVornConfig } from '~/hooks/useVornConfig';
import { strings } from '~/locales/i18n';
import { SelectedAccountButton } from '~/screens/Accounts';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { VornProgrammeSelectorsIDs } from './testIds';
import { useVornConnection } from './useVornConnection';
import { VornConnectionNotice } from './VornConnectionNotice';
import { ScreenWithFooter } from './VornPageFooter';

/**
 * Data for every page of the programme. `isConnected`: the wallet can pay and has a session. `hasNetwork`: it can at
 * least use the contracts.
 */
export type VornPageContext = { config: VornPublicConfig; wallet: Hex; isConnected: boolean; hasNetwork: boolean };
type VornPageProps = {
  testID?: string;
  /** For a page above the tabs: a back button replaces the account picker. */
  onBack?: () => void;
  children(context: VornPageContext): ReactNode;
};

/** A page of the programme for a registered wallet. The user can switch the account at the top. */
export function VornPage(props: VornPageProps) {
  return (
    <VornWalletRegistrationGate>
      <RegisteredPage {...props} />
    </VornWalletRegistrationGate>
  );
}

function RegisteredPage({ testID, onBack, children }: VornPageProps) {
  const tw = useTailwind();
  const wallet = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address as Hex | undefined;
  const { data: config, isError, isFetching, refetch } = useVornConfig();
  const header = (
    <View style={tw('min-h-14 flex-row items-center px-6')}>
      <SelectedAccountButton />
    </View>
  );
  return (
    <ScreenWithFooter header={onBack ? undefined : header} onBack={onBack} testID={testID}>
      {!wallet ? (
        <Text>{strings('vorn_registration.no_wallet')}</Text>
      ) : config ? (
        // The key resets the page, so that input for one account never appears under another.
        <ConnectedPage key={`${wallet} ${config.chainId}`} config={config} wallet={wallet}>
          {children}
        </ConnectedPage>
      ) : isError ? (
        <TabEmptyState
          testID={VornProgrammeSelectorsIDs.FAILED}
          twClassName="self-center py-12"
          description={strings('vorn.load_failed')}
          actionButtonText={strings('vorn.try_again')}
          actionButtonProps={{ isLoading: isFetching }}
          onAction={() => refetch()}
        />
      ) : (
        <View style={tw('gap-4')} testID={VornProgrammeSelectorsIDs.LOADING}>
          <Skeleton height={64} />
          <Skeleton height={124} />
          <Skeleton height={56} />
        </View>
      )}
    </ScreenWithFooter>
  );
}

function ConnectedPage({ config, wallet, children }: Pick<VornPageContext, 'config' | 'wallet'> & VornPageProps) {
  const tw = useTailwind();
  const connection = useVornConnection(config, wallet);
  const { missing } = connection;
  return (
    <View style={tw('gap-6')}>
      <VornConnectionNotice connection={connection} />
      {children({ config, wallet, isConnected: !missing, hasNetwork: !missing || missing === 'session' })}
    </View>
  );
}
