import {
  BannerAlert,
  Icon,
  IconColor,
  ListItem,
  ListItemVariant,
  Text,
  TextColor,
  TextVariant,
} from '@nembra/design-system';
import type { IncomingWallet } from '~/core/QrSync';
import { strings } from '~/locales/i18n';
import { renderShortAddress } from '~/util/address';

/** The received wallets, with their names and first addresses. */
export function IncomingWallets({ wallets }: { wallets: IncomingWallet[] }) {
  const blocked = wallets.filter(({ isBlocked }) => isBlocked).map(({ name }) => name);
  return (
    <>
      {blocked.length > 0 ? (
        <BannerAlert
          severity="warning"
          description={strings('app_settings.add_device.blocked_description', { name: blocked.join(', ') })}
        />
      ) : null}
      {wallets.map(toRow)}
    </>
  );
}

function toRow({ index, name, address, accountCount, isHere, isBlocked }: IncomingWallet) {
  return (
    <ListItem
      key={index}
      variant={ListItemVariant.TwoLines}
      startAccessory={<Icon name={accountCount === undefined ? 'Key' : 'Wallet'} color={IconColor.IconAlternative} />}
      title={name}
      description={[
        renderShortAddress(address),
        ...(accountCount ? [strings('app_settings.add_device.accounts', { count: accountCount })] : []),
      ].join(' · ')}
      endAccessory={
        isHere || isBlocked ? (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings(isHere ? 'app_settings.add_device.here' : 'app_settings.add_device.blocked')}
          </Text>
        ) : undefined
      }
    />
  );
}
