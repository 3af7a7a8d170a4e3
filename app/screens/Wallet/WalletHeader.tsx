import { useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { ComponentErrorBoundary } from '~/components/UI/ComponentErrorBoundary';
import { WalletViewSelectorsIDs } from '~/components/UI/Tokens';
import { SelectedAccountButton } from '~/screens/Accounts';
import { openTable } from '~/util/tables';

const buttons = openTable('home', 'headerButtons');

/** The home screen's top bar: the selected account, and buttons to other screens. */
export function WalletHeader() {
  const tw = useTailwind();
  return (
    <View style={tw('min-h-14 flex-row items-center gap-4 px-6')}>
      <View style={tw('flex-1 flex-row')}>
        <SelectedAccountButton testID={WalletViewSelectorsIDs.ACCOUNT_PICKER} />
      </View>
      <View style={tw('flex-row items-center gap-5')}>
        {buttons.lines().map(([name, HeaderButton]) => (
          <ComponentErrorBoundary key={name} componentLabel={name}>
            <HeaderButton />
          </ComponentErrorBoundary>
        ))}
      </View>
    </View>
  );
}
