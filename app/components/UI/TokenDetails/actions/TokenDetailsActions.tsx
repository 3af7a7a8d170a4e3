import { MainActionButton, Skeleton, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { TokenOverviewSelectorsIDs } from '../testIds';

const ACTIONS = [
  { key: 'send', handler: 'onSend', iconName: 'Send' },
  { key: 'receive', handler: 'onReceive', iconName: 'Received' },
  { key: 'more', handler: 'onMore', iconName: 'MoreHorizontal' },
] as const;

export type TokenDetailsActionsProps = Partial<Record<(typeof ACTIONS)[number]['handler'], () => void>>;

/** What can be done with a token. A button without a handler rests; the first that moves money is the main one. */
export function TokenDetailsActions(handlers: TokenDetailsActionsProps) {
  const tw = useTailwind();
  const main = ACTIONS.find(({ key, handler }) => key !== 'more' && handlers[handler]);
  return (
    <View style={tw('flex-row gap-2')}>
      {ACTIONS.map(({ key, handler, iconName }) => (
        <MainActionButton
          key={key}
          iconName={iconName}
          label={strings(`asset_overview.${key}_button`)}
          isPrimary={key === main?.key}
          isDisabled={!handlers[handler]}
          onPress={handlers[handler]}
          testID={`${TokenOverviewSelectorsIDs.ACTION_BUTTON}${key}`}
        />
      ))}
    </View>
  );
}

export function TokenDetailsActionsSkeleton() {
  const tw = useTailwind();
  return (
    <View style={tw('h-15 flex-row gap-2')}>
      {ACTIONS.map(({ key }) => (
        <Skeleton key={key} height="100%" twClassName="flex-1 rounded-xl" />
      ))}
    </View>
  );
}
