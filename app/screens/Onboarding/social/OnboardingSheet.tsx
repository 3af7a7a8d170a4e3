import { BottomSheetHeader, Box, ButtonVariant, Text, TextColor } from '@nembra/design-system';
import { useRef } from 'react';
import { useSelector } from 'react-redux';
import { BottomSheet, type BottomSheetRef } from '~/component-library/components/BottomSheets/BottomSheet';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { AuthConnection } from '~/core/OAuthService';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import {
  selectTelegramLoginEnabled,
  selectTelegramRestoreEnabled,
} from '~/selectors/featureFlagController/socialLogin';
import { createNavigationDetails, useParams } from '~/util/navigation/navUtils';
import { OnboardingSheetSelectorIDs as IDs } from '../testIds';
import { isProviderKnown, PROVIDERS, ProviderMark } from './providers';

export type OnboardingSheetParams = {
  onPressCreate: () => void;
  onPressImport: () => void;
  onPressContinueWithGoogle: (createWallet: boolean) => void;
  onPressContinueWithApple: (createWallet: boolean) => void;
  onPressContinueWithTelegram: (createWallet: boolean) => void;
  createWallet: boolean;
};

export const createOnboardingSheetNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.SHEET.ONBOARDING_SHEET,
);

/** The ways to create or restore a wallet: a social login or a recovery phrase. */
export function OnboardingSheet() {
  const params = useParams<OnboardingSheetParams>();
  const { createWallet, onPressCreate, onPressImport } = params;
  const isTelegramOffered = useSelector(createWallet ? selectTelegramLoginEnabled : selectTelegramRestoreEnabled);
  const sheet = useRef<BottomSheetRef>(null);
  const closeThen = (action: () => void) => sheet.current?.onCloseBottomSheet(action);
  const title = strings(createWallet ? 'onboarding.social_create_title' : 'onboarding.social_import_title');
  const handlers = [
    [AuthConnection.Google, params.onPressContinueWithGoogle],
    [AuthConnection.Apple, params.onPressContinueWithApple],
    [AuthConnection.Telegram, isTelegramOffered && params.onPressContinueWithTelegram],
  ] as const;

  return (
    <BottomSheet isScrollable ref={sheet} accessibilityLabel={title} testID={IDs.CONTAINER_ID}>
      <BottomSheetHeader>{title}</BottomSheetHeader>
      <Box twClassName="gap-3 px-6 pt-2">
        <Text color={TextColor.TextAlternative} twClassName="mb-3">
          {strings(createWallet ? 'onboarding.social_create_description' : 'onboarding.social_import_description')}
        </Text>
        {handlers.map(([connection, onPress]) =>
          onPress && isProviderKnown(connection) ? (
            <NoticeAction
              key={connection}
              label={strings('onboarding.continue_with', { provider: PROVIDERS[connection].name })}
              variant={ButtonVariant.Secondary}
              startAccessory={<ProviderMark connection={connection} />}
              onPress={() => closeThen(() => onPress(createWallet))}
              testID={PROVIDERS[connection].testID}
            />
          ) : null,
        )}
        <NoticeAction
          label={strings('onboarding.use_recovery_phrase')}
          variant={ButtonVariant.Tertiary}
          onPress={() => closeThen(createWallet ? onPressCreate : onPressImport)}
          testID={IDs.IMPORT_SEED_BUTTON}
        />
      </Box>
    </BottomSheet>
  );
}
