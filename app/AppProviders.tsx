import { DesignSystemProvider } from '@nembra/design-system';
import { QueryClientProvider } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import { Provider, useSelector } from 'react-redux';
import { getControlWords } from '~/component-library/getControlWords';
import { AlertHost } from '~/components/UI/AlertHost';
import { HardwareWalletHost } from '~/components/UI/HardwareWallet';
import { StoppedBatch } from '~/components/UI/StoppedBatch';
import { HardwareWalletProvider, useHardwareWallet } from '~/core/HardwareWallets';
import { MoxelsExecutionWebView } from '~/core/Moxels';
import { reactQueryService } from '~/core/ReactQueryService';
import { useTexts } from '~/locales/useTexts';
import { backButton } from '~/platform/back-button';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { selectIsCovered } from '~/selectors/navigation';
import { selectStoppedBatch } from '~/selectors/transactionController';
import { selectAppTheme } from '~/selectors/user';
import type { AppStore } from '~/store/types';

/** Provides the store, the server data, the theme and the texts to all screens, in the app and in tests. */
export function AppProviders({ store, children }: { store: AppStore; children: ReactNode }) {
  return (
    <Provider store={store}>
      <QueryClientProvider client={reactQueryService.queryClient}>
        <Appearance>{children}</Appearance>
      </QueryClientProvider>
    </Provider>
  );
}

function Appearance({ children }: { children: ReactNode }) {
  useTexts();
  return (
    <DesignSystemProvider themeSetting={useSelector(selectAppTheme)} words={getControlWords()} backPresses={backButton}>
      <HardwareWalletProvider>
        {children}
        <DeviceSheet />
      </HardwareWalletProvider>
      <BatchMessage />
      <AlertHost />
      <MoxelsExecutionWebView />
    </DesignSystemProvider>
  );
}

/** Loads the sheet only when a hardware wallet is needed. Once open, the sheet closes itself. */
function DeviceSheet() {
  const { connectionState } = useHardwareWallet();
  const isCovered = useSelector(selectIsCovered);
  const [wasNeeded, setWasNeeded] = useState(false);
  if (!wasNeeded && connectionState.status !== 'disconnected') setWasNeeded(true);
  return wasNeeded && !isCovered ? <HardwareWalletHost /> : null;
}

/** Loads the message only when a batch of calls has stopped half way. */
function BatchMessage() {
  const batch = useSelector(selectStoppedBatch);
  const isUnlocked = useSelector(selectIsUnlocked);
  const isCovered = useSelector(selectIsCovered);
  return batch && isUnlocked && !isCovered ? <StoppedBatch batch={batch} /> : null;
}
