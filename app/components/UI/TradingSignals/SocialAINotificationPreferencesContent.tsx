import { ListItem, SectionDivider, Switch, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { useOptimisticToggleValue } from '~/hooks/notifications/useOptimisticToggleValue';
import { strings } from '~/locales/i18n';
import { selectFollowingProfileIds } from '~/selectors/socialLeaderboard';
import { areTradingSignalsChannelsEnabled } from './channels';
import { PreferencesSkeleton } from './Skeletons';
import { NotificationPreferencesSelectorsIDs as ids } from './testIds';
import { formatThreshold, TX_AMOUNT_THRESHOLDS } from './thresholds';
import { useNotificationPreferences } from './useNotificationPreferences';

type Preferences = ReturnType<typeof useNotificationPreferences>;
type ContentProps = {
  showPushToggle?: boolean;
  withHorizontalPadding?: boolean;
  disabled?: boolean;
  /** Says that a choice was not stored. */
  onFailure: () => void;
};

/** Of which trades by followed traders the user hears. */
export function SocialAINotificationPreferencesContent({
  showPushToggle = true,
  withHorizontalPadding = true,
  disabled = false,
  onFailure,
}: ContentProps) {
  const tw = useTailwind();
  const preferences = useNotificationPreferences();
  const traders = useSelector(selectFollowingProfileIds);
  if (preferences.isLoading) return <PreferencesSkeleton />;
  const save = (write: Promise<void>) =>
    write.catch((error) => {
      onFailure();
      throw error;
    });
  return (
    <View style={tw('gap-4', withHorizontalPadding && 'px-6')}>
      {showPushToggle ? <GlobalSwitch preferences={preferences} save={save} isDisabled={disabled} /> : null}
      <View>
        <Text variant={TextVariant.SectionHeading} accessibilityRole="header">
          {strings('social_leaderboard.signals.threshold_title')}
        </Text>
        <ThresholdChoiceList preferences={preferences} save={save} isDisabled={disabled} />
      </View>
      <SectionDivider />
      <View testID={ids.TRADERS_SECTION}>
        <Text variant={TextVariant.SectionHeading} accessibilityRole="header">
          {strings('social_leaderboard.signals.traders_title')}
        </Text>
        {traders.length === 0 ? (
          <Text color={TextColor.TextAlternative} testID={ids.TRADERS_EMPTY} twClassName="pt-2">
            {strings('social_leaderboard.signals.no_traders')}
          </Text>
        ) : (
          traders.map((id) => (
            <TraderPreferenceRow key={id} id={id} preferences={preferences} save={save} isDisabled={disabled} />
          ))
        )}
      </View>
    </View>
  );
}

type ControlProps = { preferences: Preferences; save(write: Promise<void>): Promise<void>; isDisabled: boolean };

function GlobalSwitch({ preferences, save, isDisabled }: ControlProps) {
  const { value, onValueChange } = useOptimisticToggleValue({
    remoteValue: areTradingSignalsChannelsEnabled(preferences),
    onPersist: (next) => save(preferences.setEnabled(next)),
  });
  return (
    <Switch
      label={strings('social_leaderboard.signals.all')}
      isOn={value}
      isDisabled={isDisabled}
      onValueChange={onValueChange}
      testID={ids.GLOBAL_TOGGLE}
    />
  );
}

export function ThresholdChoiceList({ preferences, save, isDisabled }: ControlProps) {
  return TX_AMOUNT_THRESHOLDS.map((value) => (
    <ListItem
      key={value}
      variant="one-line"
      title={strings('social_leaderboard.signals.threshold', { amount: formatThreshold(value) })}
      isSelected={value === preferences.txAmountLimit}
      isDisabled={isDisabled}
      onPress={() => void save(preferences.setTxAmountLimit(value)).catch(() => undefined)}
      testID={ids.THRESHOLD_OPTION(value)}
    />
  ));
}

function TraderPreferenceRow({ id, preferences, save, isDisabled }: ControlProps & { id: string }) {
  const { value, onValueChange } = useOptimisticToggleValue({
    remoteValue: !preferences.isTraderMuted(id),
    onPersist: (next) => save(preferences.setTraderMuted(id, !next)),
  });
  return (
    <View testID={ids.TRADER_ROW(id)}>
      <ListItem
        variant="one-line"
        title={id}
        endAccessory={
          <Switch
            accessibilityLabel={id}
            isOn={value}
            isDisabled={isDisabled}
            onValueChange={onValueChange}
            testID={ids.TRADER_TOGGLE(id)}
          />
        }
      />
    </View>
  );
}
