import { Icon, IconColor, SectionHeader, Touchable, useTailwind } from '@nembra/design-system';

type Props = { title: string; onPress?: () => void; testID: string; chevronTestID?: string };

/** The title of a section, with a chevron if it can be pressed. */
export function SectionTitle({ title, onPress, testID, chevronTestID }: Props) {
  const tw = useTailwind();
  if (!onPress) return <SectionHeader title={title} testID={testID} />;
  return (
    <Touchable onPress={onPress} style={tw('flex-row items-center gap-1 self-start')} testID={testID}>
      <SectionHeader title={title} />
      <Icon name="ArrowRight" color={IconColor.IconAlternative} testID={chevronTestID} />
    </Touchable>
  );
}
