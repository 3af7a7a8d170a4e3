import { AvatarAccount, FontFamily, ListItem, TextColor, useIsTextEnlarged } from '@nembra/design-system';
import { renderShortAddress } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { getAvatarAccountVariant } from '~/screens/Accounts';
import { useDisplayName } from '~/screens/Confirmations';
import { selectIconSeedAddress } from '~/selectors/accountTreeController';
import type { SendRecipient } from '../review/findRecipientAlerts';
import { useSendContext } from '../SendContext';
import { SendRecipientSelectorsIDs } from '../testIds';
import { AccountTypeLabel } from './AccountTypeLabel';
import { useAccountAvatarType } from './useAccountAvatarType';
import type { KnownRecipient } from './useRecipientGroups';

type RecipientRowProps = Omit<KnownRecipient, 'address'> & {
  address: string;
  /** Shows the full address, for one that is new to the user. */
  isWhole?: boolean;
  onPress?(): void;
};

export function RecipientRow({ address, title, label, isWhole, onPress }: RecipientRowProps) {
  const variant = getAvatarAccountVariant(useAccountAvatarType());
  const seed = useSelector(selectIconSeedAddress(address));
  const isEnlarged = useIsTextEnlarged();
  const whole = isEnlarged ? address : `${address.slice(0, 22)}\n${address.slice(22)}`;
  return (
    <ListItem
      testID={SendRecipientSelectorsIDs.ROW}
      accessibilityLabel={[title, label, address].filter(Boolean).join(', ')}
      onPress={onPress}
      avatar={<AvatarAccount address={seed} variant={variant} size="lg" />}
      title={title}
      titleProps={isWhole ? { numberOfLines: 3 } : undefined}
      titleEndAccessory={<AccountTypeLabel label={label} />}
      description={isWhole ? whole : renderShortAddress(address)}
      descriptionProps={{
        fontFamily: FontFamily.Mono,
        color: TextColor.TextAlternative,
        // At enlarged text, a full address needs more than two lines.
        numberOfLines: isWhole ? undefined : 2,
      }}
    />
  );
}

/** The chosen recipient, with the name that the user knows. */
export function SettledRecipientRow({ address, name, foundBy }: SendRecipient) {
  const known = useDisplayName(address, useSendContext().chainId).name ?? name;
  const title = known ? strings('send.to', { name: known }) : strings('send.to_unknown');
  const label = foundBy && strings('send.found_by', { name: foundBy });
  return <RecipientRow address={address} title={title} label={label} isWhole />;
}
