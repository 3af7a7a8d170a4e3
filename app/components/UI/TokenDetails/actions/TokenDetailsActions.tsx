import { MainActionButton, Skeleton, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { openTable } from '~/util/tables';
import type { TokenButton, TokenPage } from '../tables';
import { TokenOverviewSelectorsIDs } from '../testIds';
import { useReceiveButton, useSendButton } from './useTokenActions';

const table = openTable('tokenPage', 'buttons', { send: () => useSendButton, receive: () => useReceiveButton });

/** What can be done with a token. A button without a handler rests; the first that moves money is the main one. */
export function TokenDetailsActions({ page, onMore }: { page: TokenPage; onMore?: () => void }) {
  const tw = useTailwind();
  const offered = table.lines().flatMap(([key, readButton]) => {
    const button = readButton(page);
    return button ? [{ key, ...button }] : [];
  });
  const main = offered.find(({ onPress }) => onPress);
  const more: TokenButton = {
    label: strings('asset_overview.more_button'),
    iconName: 'MoreHorizontal',
    onPress: onMore,
  };
  const buttons = [...offered, { key: 'more', ...more }];

  if (page.balance.status === 'loading') return <TokenDetailsActionsSkeleton keys={buttons.map(({ key }) => key)} />;
  return (
    <View style={tw('flex-row gap-2')}>
      {buttons.map(({ key, ...button }) => (
        <MainActionButton
          key={key}
          {...button}
          isPrimary={key === main?.key}
          isDisabled={!button.onPress}
          testID={`${TokenOverviewSelectorsIDs.ACTION_BUTTON}${key}`}
        />
      ))}
    </View>
  );
}

function TokenDetailsActionsSkeleton({ keys }: { keys: string[] }) {
  const tw = useTailwind();
  return (
    <View style={tw('h-15 flex-row gap-2')}>
      {keys.map((key) => (
        <Skeleton key={key} height="100%" twClassName="flex-1 rounded-xl" />
      ))}
    </View>
  );
}
