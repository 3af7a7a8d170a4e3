import { BannerAlert, Screen, Spinner, Text, TextColor, toast } from '@nembra/design-system';
import {
  QrSyncActionTypes,
  QrSyncPhases,
  QrSyncProvisioningStatuses,
  QrSyncSyncFlows,
} from '@nembra/qr-sync-controller';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { DeviceEventEmitter, View } from 'react-native';
import { useSelector } from 'react-redux';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { Authentication } from '~/core/Authentication';
import { EngineHolder } from '~/core/Engine/holder';
import { finishQrSync, type IncomingWallet, listIncomingWallets, needsQrProvisioning } from '~/core/QrSync';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createQRScannerNavDetails, QRTabSwitcherScreens } from '~/screens/QRScanner';
import { selectQrSyncControllerState } from '~/selectors/qrSyncController';
import { selectSeedlessOnboardingLoginFlow } from '~/selectors/seedlessOnboardingController';
import { AppLogger } from '~/util/logger';
import { IncomingWallets } from './IncomingWallets';
import { Points } from './Points';
import { AddDeviceScannerUiState, checkAddDeviceCode, describeScannerState } from './scan';
import {
  ADD_DEVICE_RESET_TO_INSTRUCTIONS_EVENT,
  navigateToQrSyncImport,
  showAddDeviceVerificationSheet,
  showAlreadySyncedSheet,
  showExtensionCancelledErrorSheet,
  showImportFailedSheet,
  showRefusedWalletsSheet,
  showUnsavedPhrasesSheet,
  startExistingUserQrMetadataProvisioning,
} from './sheets';
import { AddDeviceToWalletTestIds as ids } from './testIds';
import { useIsQrTabSwitcherOpen } from './useIsQrTabSwitcherOpen';

const { INITIALIZING, DISPLAYING_OTP, AWAITING_SYNC_READY, REVIEWING_IMPORT, FAILED } = QrSyncPhases;
const BUSY: readonly string[] = [INITIALIZING, DISPLAYING_OTP, AWAITING_SYNC_READY];

async function cancelSync(): Promise<void> {
  // The wallets are already imported; only their names are missing, and those still arrive.
  if (needsQrProvisioning()) return;
  await EngineHolder.context.QrSyncController.notifyPeerAndEndSession(QrSyncActionTypes.SYNC_CANCEL);
}

async function startSync(content: string): Promise<void> {
  await finishQrSync('add_device_screen');
  await EngineHolder.context.QrSyncController.handleScannedQrPayload(content);
}

/**
 * Imports the wallets of another device: scans its code, shows a verification code, and lists what arrived for review.
 */
export function AddDeviceToWallet() {
  const navigation = useNavigation<NavigationReference & { isFocused(): boolean }>();
  const { phase, syncFlow, provisioningStatus, error } = useSelector(selectQrSyncControllerState);
  const isSocialLogin = useSelector(selectSeedlessOnboardingLoginFlow);
  const isScannerOpen = useIsQrTabSwitcherOpen();
  const [hasConnectionFailed, setHasConnectionFailed] = useState(false);
  const [incoming, setIncoming] = useState<IncomingWallet[]>();
  const [isImporting, setIsImporting] = useState(false);
  /** Set once the import has started or another screen has taken over: leaving this screen must not cancel the sync. */
  const isHandedOver = useRef(false);
  // Secrets that are already in the vault wait only for their names.
  const hasArrived = phase === REVIEWING_IMPORT && provisioningStatus === QrSyncProvisioningStatuses.AWAITING_PASSWORD;
  const isReviewing = isImporting || (hasArrived && syncFlow === QrSyncSyncFlows.EXISTING_USER);

  useEffect(() => {
    const listening = DeviceEventEmitter.addListener(ADD_DEVICE_RESET_TO_INSTRUCTIONS_EVENT, () => void cancelSync());
    return () => {
      listening.remove();
      if (!isHandedOver.current) void cancelSync();
    };
  }, []);

  useEffect(() => {
    if (phase === DISPLAYING_OTP && !isScannerOpen) showAddDeviceVerificationSheet(navigation);
  }, [phase, isScannerOpen, navigation]);

  useEffect(() => {
    if (!hasArrived) return;
    if (syncFlow === QrSyncSyncFlows.NEW_USER) {
      isHandedOver.current = true;
      navigateToQrSyncImport(navigation);
      return;
    }
    listIncomingWallets().then(
      (wallets) => {
        setIncoming(wallets);
        if (wallets.length === 0 || !wallets.every(({ isHere }) => isHere)) return;
        showAlreadySyncedSheet(navigation);
        void cancelSync();
      },
      (cause) => {
        AppLogger.error(cause, 'What a sync has brought could not be listed');
        showImportFailedSheet(navigation);
        void cancelSync();
      },
    );
  }, [hasArrived, syncFlow, navigation]);

  useEffect(() => {
    if (phase !== FAILED || !error) return;
    if (error.code === 'PEER_CANCELLED') showExtensionCancelledErrorSheet(navigation, { errorMessage: error.message });
    else if (['INVALID_PAYLOAD', 'SESSION_EXPIRED'].includes(error.code)) showImportFailedSheet(navigation);
    else setHasConnectionFailed(true);
  }, [phase, error, navigation]);

  function scan(): void {
    setHasConnectionFailed(false);
    setIncoming(undefined);
    navigation.navigate(
      ...createQRScannerNavDetails({
        initialScreen: QRTabSwitcherScreens.Scanner,
        disableTabber: true,
        check: checkAddDeviceCode,
        onScanSuccess: (_, content) =>
          void startSync(content).catch((cause) => {
            AppLogger.error(cause, 'A scanned code starts no sync');
            setHasConnectionFailed(true);
          }),
      }),
    );
  }

  async function importWallets(): Promise<void> {
    setIsImporting(true);
    isHandedOver.current = true;
    try {
      const refused = await EngineHolder.context.QrSyncController.importRemainingSecrets();
      startExistingUserQrMetadataProvisioning('add_device_screen');
      // With a social login, new phrases are also backed up. If this fails, the next sync of the backup adds them.
      Authentication.syncSeedPhrases().catch((cause) =>
        AppLogger.error(cause, 'What a sync has brought is not in the backup yet'),
      );
      if (refused.length > 0) {
        isHandedOver.current = false;
        const names = incoming?.filter(({ index }) => refused.includes(index)).map(({ name }) => name) ?? [];
        return showRefusedWalletsSheet(navigation, names);
      }
      if (navigation.isFocused()) navigation.goBack();
      if (incoming?.some(({ isNewPhrase }) => isNewPhrase) && !isSocialLogin) showUnsavedPhrasesSheet();
      else toast({ title: strings('app_settings.add_device.imported'), severity: 'success' });
    } catch (cause) {
      isHandedOver.current = false;
      AppLogger.error(cause, 'What a sync has brought could not be imported');
      showImportFailedSheet(navigation);
      void cancelSync();
    } finally {
      setIsImporting(false);
    }
  }

  if (isReviewing) {
    return (
      <Screen
        testID={ids.SCREEN}
        onBack={isImporting ? undefined : navigation.goBack}
        footer={
          <NoticeAction
            label={strings('app_settings.add_device.import_button')}
            isLoading={isImporting}
            isDisabled={!incoming}
            onPress={importWallets}
            testID={ids.IMPORT_BUTTON}
          />
        }
      >
        <PageTitle
          title={strings('app_settings.add_device.review_title')}
          description={strings('app_settings.add_device.review_description')}
        />
        {incoming ? <IncomingWallets wallets={incoming} /> : <Spinner />}
      </Screen>
    );
  }
  return (
    <Screen
      testID={ids.SCREEN}
      onBack={navigation.goBack}
      footer={
        BUSY.includes(phase) ? (
          <NoticeAction
            variant="secondary"
            label={strings('app_settings.add_device.cancel')}
            onPress={() => void cancelSync()}
          />
        ) : (
          <NoticeAction
            label={strings('app_settings.add_device.scan_button')}
            onPress={scan}
            testID={ids.SCAN_QR_CODE_BUTTON}
          />
        )
      }
    >
      <PageTitle
        title={strings('app_settings.add_device.title')}
        description={strings('app_settings.add_device.description')}
      />
      {BUSY.includes(phase) ? (
        <View accessibilityLiveRegion="polite" style={{ alignItems: 'center', gap: 16, paddingTop: 32 }}>
          <Spinner />
          <Text color={TextColor.TextAlternative}>
            {strings(
              phase === AWAITING_SYNC_READY ? 'app_settings.add_device.waiting' : 'app_settings.add_device.connecting',
            )}
          </Text>
        </View>
      ) : (
        <>
          {hasConnectionFailed ? (
            <View style={{ paddingBottom: 8 }}>
              <BannerAlert
                severity="danger"
                description={describeScannerState(AddDeviceScannerUiState.ConnectionFailed)}
              />
            </View>
          ) : null}
          <Points number={1}>{strings('app_settings.add_device.step_1')}</Points>
          <Points number={2}>{strings('app_settings.add_device.step_2')}</Points>
          <Points number={3}>{strings('app_settings.add_device.step_3')}</Points>
        </>
      )}
    </Screen>
  );
}
