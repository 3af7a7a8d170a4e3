/*
 * Shows one bottom sheet with two steps, an explanation and a final confirmation, switched by
 * `isConfirming`. Only the confirmation can call `erase`, which deletes the wallet and then resets
 * navigation to the landing state. `status` locks the sheet while the deletion runs and shows a
 * message if it fails. Unlocking with the phone is not done here: the caller supplies the function
 * in the route parameters.
 */
import { BottomSheetHeader, Button, ButtonSize, HelpText, Text, TextColor, useTailwind } from '@nembra/design-system';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { BottomSheet, type BottomSheetRef } from '~/component-library/components/BottomSheets/BottomSheet';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { AppLogger } from '~/util/logger';
import { createLandingState } from '~/util/navigation/createLandingState';
import { useParams } from '~/util/navigation/navUtils';
import { ForgotPasswordModalSelectorsIDs as IDs } from '../testIds';
import { resetWallet } from './resetWallet';
import { useErasureWarning } from './useErasureWarning';

/**
 * The route's parameters may be absent in its type; `NonNullable` removes that case, and the
 * defaults at the destructuring cover fields that were left out.
 */
type Params = NonNullable<RouteParams[typeof RouteNames.MODAL.DELETE_WALLET]>;

/**
 * Explains what to do about a forgotten password: unlock with the phone if that is set up, or else reset the wallet.
 * Asks again before it erases the wallet.
 */
export function ForgotPasswordModal() {
  const tw = useTailwind();
  const { isResetWallet = false, device } = useParams<Params>();
  const warning = useErasureWarning();
  const sheet = useRef<BottomSheetRef>(null);
  // The parameter sets only the first step. Opened with `isResetWallet`, the sheet has no
  // explanation to return to, which is why the back button is then left out.
  const [isConfirming, setIsConfirming] = useState(isResetWallet);
  // Goes from idle to erasing and, on an error, to failed, from where another press starts again
  // at erasing. Success has no state of its own: the sheet stays locked until the navigation reset
  // removes it.
  const [status, setStatus] = useState<'idle' | 'erasing' | 'failed'>('idle');
  const disabled = status === 'erasing';
  const close = () => sheet.current?.onCloseBottomSheet();

  async function erase(): Promise<void> {
    setStatus('erasing');
    try {
      await resetWallet();
      // Comes after the awaited deletion, so the landing screen is not reached while the keys are
      // still there. The reset also discards the screens of the erased wallet.
      NavigationHolder.navigation?.reset(createLandingState({ delete: true }));
    } catch (error) {
      AppLogger.error(error, 'The wallet could not be reset');
      // `resetWallet` rejects only if the keys remain, so the button becomes usable again and the
      // user can retry or cancel.
      setStatus('failed');
    }
  }

  // While erasing, the sheet cannot be dismissed, the back button is gone and cancel is disabled,
  // because a deletion under way cannot be called off. In the first step, `device.unlock` is
  // handed to `onCloseBottomSheet` instead of being called directly, which ties the unlock to the
  // closing of the sheet.
  return (
    <BottomSheet isScrollable ref={sheet} isInteractable={!disabled} testID={IDs.CONTAINER}>
      {isConfirming ? (
        <>
          <BottomSheetHeader
            onBack={isResetWallet || disabled ? undefined : () => setIsConfirming(false)}
            backButtonProps={{ testID: IDs.BACK_BUTTON }}
            titleProps={{ testID: IDs.WARNING_TEXT }}
          >
            {strings('login.are_you_sure')}
          </BottomSheetHeader>
          <View style={tw('gap-3 px-6')}>
            <Text color={TextColor.TextAlternative} twClassName="mb-3">
              {warning}
            </Text>
            {status === 'failed' ? <HelpText severity="danger">{strings('login.reset_failed')}</HelpText> : null}
            <Button
              size={ButtonSize.Lg}
              isDanger
              isFullWidth
              isLoading={disabled}
              onPress={erase}
              testID={IDs.YES_RESET_WALLET_BUTTON}
            >
              {strings('login.erase_my')}
            </Button>
            {/* Cancel takes the place of the previous button, so that a double tap erases nothing. */}
            <Button
              size={ButtonSize.Lg}
              variant="secondary"
              isFullWidth
              isDisabled={disabled}
              onPress={close}
              testID={IDs.CANCEL_BUTTON}
            >
              {strings('login.cancel')}
            </Button>
          </View>
        </>
      ) : (
        <>
          <BottomSheetHeader onClose={close} titleProps={{ testID: IDs.TITLE }}>
            {strings('login.forgot_password_desc')}
          </BottomSheetHeader>
          <View style={tw('gap-6 px-6')}>
            {device ? (
              <>
                <Text color={TextColor.TextAlternative}>{strings('login.forgot_password_device')}</Text>
                <Button
                  size={ButtonSize.Lg}
                  isFullWidth
                  onPress={() => sheet.current?.onCloseBottomSheet(device.unlock)}
                  testID={IDs.UNLOCK_BUTTON}
                >
                  {device.label}
                </Button>
              </>
            ) : null}
            <Text color={TextColor.TextAlternative} testID={IDs.DESCRIPTION}>
              {strings('login.forgot_password_desc_2')}
            </Text>
            <Button
              size={ButtonSize.Lg}
              variant="secondary"
              isDanger
              isFullWidth
              onPress={() => setIsConfirming(true)}
              testID={IDs.RESET_WALLET_BUTTON}
            >
              {strings('login.reset_wallet')}
            </Button>
          </View>
        </>
      )}
    </BottomSheet>
  );
}
