/*
 * Gathers the design system's rows in the combinations a wallet needs: holdings, accounts, fee
 * choices, settings, actions and plain facts. The texts and amounts are fixed, so nothing here
 * loads or calculates. The fee list is the one part with state: a press stores the chosen fee's
 * name, and the next render compares each row with it. Elsewhere a press handler, where there is
 * one, does nothing and is there to show the row in its pressable form.
 */
import {
  ActionListItem,
  AvatarAccount,
  AvatarIcon,
  AvatarToken,
  BadgeIcon,
  BadgeNetwork,
  BadgeWrapper,
  ButtonIcon,
  ChoiceRow,
  FontWeight,
  Icon,
  KeyValueRow,
  KeyValueSelect,
  ListItem,
  ListItemVariant,
  SectionDivider,
  SectionHeader,
  SelectButton,
  TextColor,
  TextVariant,
} from '@nembra/design-system';
import { useState } from 'react';
import { Sample } from './Sample';

/**
 * The name serves as React key, as title and as the value kept in state, so two fees must not
 * share one. Amounts are plain text, and changing a fiat value doesn't change the ETH amount
 * beside it.
 */
const FEES = [
  { name: 'Slow', time: 'about 45 sec', fiat: '$0.27', amount: '0.00008 ETH' },
  { name: 'Normal', time: 'about 12 sec', fiat: '$0.41', amount: '0.00012 ETH' },
  { name: 'Fast', time: 'about 6 sec', fiat: '$0.68', amount: '0.0002 ETH' },
];

export function RowSection() {
  // Holds a name from FEES, not an index. The starting value has to match an entry exactly, or no
  // row would be marked at first. Pressing 'Fast' stores 'Fast', and so 'Normal' loses its mark in
  // the same render.
  const [fee, setFee] = useState('Normal');
  // The caller picks the colour of a change, as the row gets its text and its colour separately:
  // "+3.18%" is passed with the success colour and "-1.80%" with the error colour. A new sample
  // has to set both. The Polygon row has an overlong title and large numbers, which shows how a
  // row shares out its width when all its texts compete. Among the choices, the settled row
  // differs from the two before it by having no onPress. Addresses are set in the mono font
  // through the props of whichever slot holds them.
  return (
    <>
      <SectionHeader title="Tokens" endAccessory={<SelectButton variant="bare">All networks</SelectButton>} />
      <Sample name="Holdings">
        <ListItem
          avatar={
            <BadgeWrapper badge={<BadgeNetwork name="Base" />}>
              <AvatarToken name="Ethereum" size="lg" />
            </BadgeWrapper>
          }
          title="Ethereum"
          description="1.4081 ETH"
          value="$4,803.03"
          subvalue="+3.18%"
          subvalueProps={{ color: TextColor.SuccessDefault }}
          onPress={() => undefined}
        />
        <ListItem
          avatar={<AvatarToken name="Polygon" size="lg" />}
          title="A token with a name far longer than any row"
          description="1,940,000,000.123456 POLYGON"
          value="$123,456,789.18"
          subvalue="-1.80%"
          subvalueProps={{ color: TextColor.ErrorDefault }}
          onPress={() => undefined}
        />
      </Sample>
      <Sample name="Accounts">
        <ListItem
          avatar={
            <BadgeWrapper badge={<BadgeIcon iconName="CheckBold" />}>
              <AvatarAccount address="0x3f8A91cE" />
            </BadgeWrapper>
          }
          title="Everyday"
          titleEndAccessory={<Icon name="Pin" size="sm" color="icon-alternative" />}
          description="0x3f8A…91cE"
          descriptionProps={{ fontFamily: 'mono' }}
          value="$12,739.98"
          endAccessory={<ButtonIcon iconName="MoreVertical" accessibilityLabel="More" size="sm" />}
        />
      </Sample>
      <Sample name="One chosen of several">
        {FEES.map(({ name, time, fiat, amount }) => (
          <ListItem
            key={name}
            title={name}
            description={time}
            value={fiat}
            subvalue={amount}
            isSelected={fee === name}
            onPress={() => setFee(name)}
          />
        ))}
      </Sample>
      <Sample name="Choices that can still be changed, and a settled one">
        <ChoiceRow
          avatar={<AvatarToken name="Ethereum" size="lg" />}
          label="Pay with"
          value="ETH on Ethereum"
          detailLabel="Balance"
          detail="$4,803.03"
          onPress={() => undefined}
        />
        <ChoiceRow
          avatar={<AvatarAccount address="0x3f8A91cE" size="lg" />}
          label="From"
          value="An account with thirty letters"
          detail="0x3f8A…91cE"
          detailProps={{ fontFamily: 'mono', variant: TextVariant.BodySm, fontWeight: FontWeight.Regular }}
          onPress={() => undefined}
        />
        <ChoiceRow avatar={<AvatarAccount address="0x77c2B1d0" size="lg" />} label="Arrives in" value="Savings" />
      </Sample>
      <Sample name="Settings and actions">
        <ListItem
          variant={ListItemVariant.OneLine}
          title="Security"
          startAccessory={<Icon name="Lock" size="lg" />}
          endAccessory={<Icon name="ArrowRight" color="icon-alternative" />}
          isInteractive
        />
        <ActionListItem iconName="Edit" label="Rename" />
        <ActionListItem iconName="Trash" label="Remove account" isDanger />
        <ActionListItem iconName="Export" label="Disabled" isDisabled />
      </Sample>
      <Sample name="Facts">
        <ListItem
          avatar={<AvatarIcon iconName="Contract" />}
          title="Harbor Router"
          description="Spender"
          value="0x68b3…Fc45"
          valueProps={{ fontFamily: 'mono' }}
        />
        <SectionDivider marginVertical={3} />
        <KeyValueRow keyLabel="Network fee" value="$0.19, about 12 sec" />
        <KeyValueRow
          keyLabel="Network"
          value="Ethereum"
          valueStartAccessory={<AvatarToken name="Ethereum" size="sm" />}
        />
        <KeyValueSelect keyLabel="Slippage" value="0.5%" />
        <KeyValueRow variant="input" keyLabel="Rate" value="1 ETH = 3,411.00 USDC" />
      </Sample>
    </>
  );
}
