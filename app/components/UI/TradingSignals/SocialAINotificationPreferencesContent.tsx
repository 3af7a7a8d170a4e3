import {
  ListItem,
  SectionDivider,
  Switch,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useOptimisticToggleValue } from '~/hooks/notifications/useOptimisticToggleValue';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { areTradingSignalsChannelsEnabled } from './channels';
import { PreferencesSkeleton, TradersFollowedSkeleton } from './Skeletons';
import { TraderAvatar } from './TraderAvatar';
import { NotificationPreferencesSelectorsIDs as ids } from './testIds';
import { formatThreshold, TX_AMOUNT_THRESHOLDS } from './thresholds';
import { type FollowedTrader, useFollowedTraders } from './useFollowedTraders';
import { useNotificationPreferences } from './useNotificationPreferences';

type Preferences = ReturnType<typeof useNotificationPreferences>;
type ContentProps = {
  showPushToggle?: boolean;
  withHorizontalPadding?: boolean;
  disabled?: boolean;
  /** Called when a setting could not be stored. */
  onFailure: () => void;
};

/** Settings that decide which trades of followed traders notify the user. */
export function SocialAINotificationPreferencesContent({
  showPushToggle = true,
  withHorizontalPadding = true,
  disabled = false,
  onFailure,
}: ContentProps) {
  const tw = useTailwind();
  const preferences = useNotificationPreferences();
  const followed = useFollowedTraders();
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
        {followed.isLoading ? (
          <TradersFollowedSkeleton />
        ) : followed.traders.length === 0 ? (
          <Text color={TextColor.TextAlternative} testID={ids.TRADERS_EMPTY} twClassName="pt-2">
            {strings('social_leaderboard.signals.no_traders')}
          </Text>
        ) : (
          followed.traders.map((trader) => (
            <TraderPreferenceRow
              key={trader.id}
              trader={trader}
              preferences={preferences}
              save={save}
              isDisabled={disabled}
            />
          ))
        )}
        {followed.hasFailed ? (
          <TextButton onPress={() => void followed.refetch()} twClassName="pt-2" testID={ids.TRADERS_ERROR}>
            {strings('social_leaderboard.signals.names_failed')}
          </TextButton>
        ) : null}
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

export function ThresholdChoiceList({
  preferences,
  save,
  isDisabled,
  getTestID = ids.THRESHOLD_OPTION,
}: ControlProps & { getTestID?: (value: number) => string }) {
  return TX_AMOUNT_THRESHOLDS.map((value) => (
    <ListItem
      key={value}
      variant="one-line"
      title={strings('social_leaderboard.signals.threshold', { amount: formatThreshold(value) })}
      isSelected={value === preferences.txAmountLimit}
      isDisabled={isDisabled}
      onPress={() => void save(preferences.setTxAmountLimit(value)).catch(() => undefined)}
      testID={getTestID(value)}
    />
  ));
}

function TraderPreferenceRow({
  trader: { id, address, name, imageUrl },
  preferences,
  save,
  isDisabled,
}: ControlProps & { trader: FollowedTrader }) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const { value, onValueChange } = useOptimisticToggleValue({
    remoteValue: !preferences.isTraderMuted(id),
    onPersist: (next) => save(preferences.setTraderMuted(id, !next)),
  });
  return (
    <View testID={ids.TRADER_ROW(id)} style={tw('flex-row items-center gap-3')}>
      <View style={tw('flex-1')}>
        <ListItem
          variant="one-line"
          avatar={<TraderAvatar address={address} name={name} imageUrl={imageUrl} />}
          title={name}
          onPress={() => navigate(RouteNames.SOCIAL_LEADERBOARD.PROFILE, { traderId: id, source: 'notification' })}
          testID={ids.TRADER_PRESS(id)}
        />
      </View>
      <Switch
        accessibilityLabel={name}
        isOn={value}
        isDisabled={isDisabled}
        onValueChange={onValueChange}
        testID={ids.TRADER_TOGGLE(id)}
      />
    </View>
  );
}
