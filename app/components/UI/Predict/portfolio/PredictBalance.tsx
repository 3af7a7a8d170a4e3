/*
 * Draws a card with the balance and up to three buttons. The balance query picks one of four
 * results: an error with a retry, a skeleton, nothing, or the card. Deposits go through the action
 * guard here, while the withdraw handler comes from its hook with the guard already inside. The
 * hooks run before the first return, since React needs the same order on every render.
 */
import {
  Button,
  ButtonSize,
  ButtonVariant,
  SensitiveText,
  Skeleton,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { PredictEventValues } from '@nembra/predict-controller';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { MONEY_FLOWS } from '../entry/moneyFlows';
import { usePredictActionGuard } from '../entry/usePredictActionGuard';
import { formatFunds } from '../parts/formatFunds';
import { usePredictBalance } from '../queries/usePredictBalance';
import { PREDICT_BALANCE_TEST_IDS as ids } from './testIds';
import { useOpenPositions } from './useOpenPositions';
import { useWithdrawPress } from './useWithdrawPress';

const { ATTEMPTED_ACTION, ENTRY_POINT } = PredictEventValues;

/** Shows only the balance that is available for bets. */
export function PredictBalance({ onDepositWalletWithdrawPress }: { onDepositWalletWithdrawPress?: () => void }) {
  const tw = useTailwind();
  const isHidden = useSelector(selectPrivacyMode);
  const { executeGuardedAction } = usePredictActionGuard({ navigation: useNavigation<NavigationReference>() });
  const { data: balance, isError, refetch } = usePredictBalance();
  const openPositions = useOpenPositions();
  const withdraw = useWithdrawPress(onDepositWalletWithdrawPress);
  const { deposit } = MONEY_FLOWS;
  const card = tw('mb-4 min-h-20 flex-row flex-wrap items-center justify-between gap-3 rounded-2xl bg-section p-4');

  // A balance that is already known wins over an error, so a failed later read leaves the card in
  // place.
  if (balance === undefined && isError) {
    return (
      <View style={card} testID={ids.ERROR}>
        <Text variant={TextVariant.BodyMd} style={tw('shrink')}>
          {strings('predict.portfolio.balance_failed')}
        </Text>
        <TextButton onPress={() => void refetch()} testID={ids.RETRY_BUTTON}>
          {strings('predict.error.retry')}
        </TextButton>
      </View>
    );
  }
  // Undefined means not known yet and is kept apart from 0, so the skeleton never stands for an
  // empty account.
  if (balance === undefined) {
    return (
      <View style={card} testID={ids.SKELETON}>
        <Skeleton width={140} height={32} />
      </View>
    );
  }
  // Without a balance and without deposits there is nothing to show.
  if (balance === 0 && !deposit) return null;
  // A missing money flow leaves undefined in this list, which the filter removes. Without both
  // flows, only the positions button remains. The labels also serve as React keys, so they must
  // differ from each other.
  const buttons = [
    deposit && {
      label: strings('predict.portfolio.add_funds'),
      // The deposit is passed as a callback, so it starts from within the guard and not directly
      // on press. The promise is dropped, because the press handler has nothing to do afterwards.
      onPress: () => void executeGuardedAction(() => deposit(ANALYTICS), { attemptedAction: ATTEMPTED_ACTION.DEPOSIT }),
      testID: 'predict-balance-add-funds-button',
    },
    { label: strings('predict.portfolio.positions'), onPress: openPositions, testID: ids.POSITIONS_BUTTON },
    withdraw && { label: strings('predict.portfolio.withdraw'), onPress: withdraw, testID: ids.WITHDRAW_BUTTON },
  ].filter((button) => button !== undefined);
  // Privacy mode masks the amount but not its caption. The label is taken out of each button's
  // props, because it becomes the child while the rest is spread onto the button.
  return (
    <View style={card} testID={ids.CARD}>
      <View style={tw('shrink')}>
        <SensitiveText isHidden={isHidden} variant={TextVariant.HeadingMd}>
          {formatFunds(balance)}
        </SensitiveText>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings('predict.portfolio.balance')}
        </Text>
      </View>
      <View style={tw('shrink flex-row flex-wrap gap-2')}>
        {buttons.map(({ label, ...button }) => (
          <Button key={label} variant={ButtonVariant.Secondary} size={ButtonSize.Sm} {...button}>
            {label}
          </Button>
        ))}
      </View>
    </View>
  );
}

/**
 * This can stand below the component because it is read on a press, long after the module has been
 * evaluated.
 */
const ANALYTICS = { analyticsProperties: { entryPoint: ENTRY_POINT.PREDICT_FEED } };
