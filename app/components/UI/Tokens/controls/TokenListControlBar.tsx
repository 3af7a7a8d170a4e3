import { ButtonIcon } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { WalletViewSelectorsIDs } from '../testIds';
import { BaseControlBar, type BaseControlBarProps } from './BaseControlBar';

export type TokenListControlBarProps = Pick<BaseControlBarProps, 'style' | 'hideSort'> & {
  goToAddToken: () => void;
  showAddToken?: boolean;
};

export function TokenListControlBar({ goToAddToken, showAddToken = true, ...bar }: TokenListControlBarProps) {
  return (
    <BaseControlBar
      {...bar}
      networkFilterTestId={WalletViewSelectorsIDs.TOKEN_NETWORK_FILTER}
      customWrapper="outer"
      additionalButtons={
        showAddToken && (
          <ButtonIcon
            iconName="Add"
            size="md"
            onPress={goToAddToken}
            accessibilityLabel={strings('wallet.add_token')}
            testID={WalletViewSelectorsIDs.IMPORT_TOKEN_BUTTON}
          />
        )
      }
    />
  );
}
