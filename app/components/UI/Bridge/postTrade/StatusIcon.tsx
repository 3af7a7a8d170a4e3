import { AvatarIcon, IconColor, Spinner, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { PostTradeStatus } from '~/selectors/tradeStatus';

export function StatusIcon({ status }: { status: PostTradeStatus }) {
  const tw = useTailwind();
  if (status === PostTradeStatus.Success) return <AvatarIcon iconName="CheckBold" severity="success" size="xl" />;
  if (status === PostTradeStatus.Failed) return <AvatarIcon iconName="Error" severity="danger" size="xl" />;
  return (
    <View style={tw('h-12 w-12 items-center justify-center rounded-full bg-primary-muted')}>
      <Spinner color={IconColor.PrimaryDefault} />
    </View>
  );
}
