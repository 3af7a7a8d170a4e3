/*
 * Lays out a complete send screen: an amount, its share of the balance, the recipient, the costs
 * and a footer with two buttons. It holds no state, and its data flows one way, from literals into
 * the components. The way out is onBack, which the header and the Cancel button share.
 */
import {
  AvatarNetwork,
  AvatarToken,
  Button,
  ButtonRow,
  ButtonVariant,
  Figure,
  KeyValueRow,
  ListItem,
  ProgressRuler,
  Screen,
  SectionDivider,
  Text,
  TextColor,
  TextVariant,
} from '@nembra/design-system';

/** The screen layout with everything that a screen usually contains. */
export function ScreenSection({ onBack }: { onBack: () => void }) {
  // The figures are typed in by hand but agree with each other, so change them together: $852.77
  // plus the $0.41 fee makes the $853.18 total. Likewise, progress 0.1 matches the "10%" text and
  // equals one of the ruler's ten fields.
  return (
    <Screen
      title="You send"
      onBack={onBack}
      footer={
        <ButtonRow>
          <Button variant={ButtonVariant.Secondary} isFullWidth onPress={onBack}>
            Cancel
          </Button>
          <Button isFullWidth>Confirm</Button>
        </ButtonRow>
      }
    >
      <Figure amount="0.25" unit="ETH" />
      <Text color={TextColor.TextAlternative} twClassName="mb-7 mt-1">
        $852.77
      </Text>
      <ProgressRuler progress={0.1} fields={10} ticksPerField={6} accessibilityLabel="Part of your ETH" />
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="mb-7 mt-2">
        10% of your ETH
      </Text>
      <ListItem
        avatar={<AvatarToken name="Maya Lindqvist" size="lg" />}
        title="Maya Lindqvist"
        description="To"
        value="0x7c4E…91b2"
        valueProps={{ fontFamily: 'mono', variant: TextVariant.BodySm }}
      />
      <SectionDivider marginVertical={4} />
      <KeyValueRow keyLabel="Network fee" value="$0.41, about 12 sec" />
      <KeyValueRow keyLabel="Total" value="$853.18" />
      <KeyValueRow
        keyLabel="Network"
        value="Ethereum"
        valueStartAccessory={<AvatarNetwork name="Ethereum" size="sm" />}
      />
    </Screen>
  );
}
