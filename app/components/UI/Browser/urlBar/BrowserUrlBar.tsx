/*
 * Draws the bar above the page: a close button, the host with a lock icon, and an account button.
 * The host goes through `splitHost`, and its two parts are styled differently so that the domain
 * stands out from the rest. Presses are handed to the callbacks, and everything shown comes from
 * props, apart from the avatar style, which is read from the store.
 */
import {
  AvatarAccount,
  BadgeIcon,
  BadgeWrapper,
  ButtonIcon,
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  Text,
  TextColor,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectAvatarAccountType } from '~/selectors/settings';
import { splitHost } from '~/util/splitHost';
import { AccountOverviewSelectorsIDs, BrowserURLBarSelectorsIDs as IDs } from '../testIds';
import { ConnectionType } from '../types';

const MAX_PREFIX_LENGTH = 20;
/**
 * Cuts from the start, so the part next to the domain stays readable. A prefix of up to 20
 * characters is left whole. A longer one keeps its last nine, because 1 - 20 / 2 is -9: the 22
 * characters of `accounts.login.secure.` become `…n.secure.`.
 */
const cutStart = (prefix: string) =>
  prefix.length > MAX_PREFIX_LENGTH ? `…${prefix.slice(1 - MAX_PREFIX_LENGTH / 2)}` : prefix;

type BrowserUrlBarProps = {
  /** The host name of the page that is actually loaded. */
  host: string | undefined;
  /**
   * While this is unknown no icon is drawn, so the bar makes no statement about the connection. Of
   * the other two values, only the unsecure one gets the slashed lock and the warning colour.
   */
  connectionType: ConnectionType;
  /**
   * The button needs both this and a host, so it is hidden when no page is loaded. `isConnected`
   * adds the check badge and changes the label that screen readers speak.
   */
  account?: { address: string; isConnected: boolean };
  onClose(): void;
  /**
   * Called for a press anywhere on the address, including the placeholder that is shown without a
   * host, so the user can start typing from there.
   */
  onEdit(): void;
  onPressAccount(): void;
};

/** Shows which site is open. The registered domain is never cut: in a long host name, the other parts are. */
export function BrowserUrlBar({ host, connectionType, account, onClose, onEdit, onPressAccount }: BrowserUrlBarProps) {
  const tw = useTailwind();
  const variant = useSelector(selectAvatarAccountType);
  const { prefix, domain } = splitHost(host ?? '');
  const isUnsecure = connectionType === ConnectionType.UNSECURE;
  return (
    <View style={tw('flex-row items-center gap-3 px-4 py-2')}>
      <ButtonIcon iconName="Close" accessibilityLabel={strings('controls.close')} onPress={onClose} />
      <Touchable
        onPress={onEdit}
        accessibilityLabel={host ? strings('browser.address', { host }) : strings('browser.no_address')}
        style={tw('min-h-11 min-w-0 flex-1 flex-row items-center justify-center gap-2 rounded-xl bg-section px-3 py-1')}
      >
        {host ? (
          <>
            {connectionType === ConnectionType.UNKNOWN ? null : (
              <Icon
                name={isUnsecure ? 'LockSlash' : 'Lock'}
                size={IconSize.Sm}
                color={isUnsecure ? IconColor.WarningDefault : IconColor.IconAlternative}
                accessibilityLabel={strings(isUnsecure ? 'browser.unsecure' : 'browser.secure')}
              />
            )}
            <Text testID={IDs.URL_DISPLAY_TEXT} twClassName="min-w-0 shrink">
              {prefix ? <Text color={TextColor.TextAlternative}>{cutStart(prefix)}</Text> : null}
              <Text fontWeight={FontWeight.Medium}>{domain}</Text>
            </Text>
          </>
        ) : (
          <Text color={TextColor.TextAlternative} numberOfLines={1}>
            {strings('browser.no_address')}
          </Text>
        )}
      </Touchable>
      {account && host ? (
        <Touchable
          testID={AccountOverviewSelectorsIDs.ACCOUNT_BUTTON}
          accessibilityLabel={strings(account.isConnected ? 'browser.account_connected' : 'browser.account', { host })}
          onPress={onPressAccount}
          drawnSize={32}
          style={tw('rounded-lg')}
        >
          {account.isConnected ? (
            <BadgeWrapper badge={<BadgeIcon iconName="Check" twClassName="rounded-full bg-success-default" />}>
              <AvatarAccount address={account.address} variant={variant} size="md" />
            </BadgeWrapper>
          ) : (
            <AvatarAccount address={account.address} variant={variant} size="md" />
          )}
        </Touchable>
      ) : null}
    </View>
  );
}
