/*
 * Shows sample headers, selectable rows, cards and texts from the component library, each group
 * under a caption drawn by Sample. The section keeps no state, so a press runs an empty handler
 * and the rows stay as drawn. Much of the page is generated: the header variants, text variants
 * and row states are looped over, and a value added to one of those enums appears here without an
 * edit. The address, the picture and the empty handler come from the shared samples module.
 */
import { Box, layout } from '@nembra/design-system';
import { AssetTokenAvatar } from '~/component-library/components/Avatars/AssetTokenAvatar';
import { AvatarFrame } from '~/component-library/components/Avatars/AvatarFrame';
import { Card } from '~/component-library/components/Cards/Card';
import { FadeInView } from '~/component-library/components/FadeInView';
import { HeaderBase, HeaderBaseVariant } from '~/component-library/components/Headers/HeaderBase';
import { ListItemAction } from '~/component-library/components/List/ListItemAction';
import { ListItemColumn, WidthType } from '~/component-library/components/List/ListItemColumn';
import { ListItemSelect } from '~/component-library/components/List/ListItemSelect';
import { MultiSelectButtonListItem } from '~/component-library/components/List/MultiSelectButtonListItem';
import { MultiSelectListItem } from '~/component-library/components/List/MultiSelectListItem';
import { MultichainAddressRow } from '~/component-library/components/MultichainAccounts/MultichainAddressRow';
import { BaseText } from '~/component-library/components/Texts/BaseText';
import { MaskableText } from '~/component-library/components/Texts/MaskableText';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { Text, TextVariant } from '~/component-library/components/Texts/Text';
import { Sample } from './Sample';
import { ADDRESS, nothing, PICTURE } from './samples';

/**
 * Both kinds of row are drawn from this list, which gives two times three, or six, rows. The name
 * is taken out for the React key and the visible text, and whatever remains is spread onto the row
 * as props. A new field here therefore reaches ListItemSelect and MultiSelectListItem alike, and
 * names must stay distinct.
 */
const STATES = [
  { name: 'Chosen', isSelected: true },
  { name: 'Not chosen', isSelected: false },
  { name: 'Disabled', isSelected: false, isDisabled: true },
];

export function LibraryRowSection() {
  // The negative margin widens the header box by one gutter on each side. In the loop over the two
  // row kinds, the component is bound to the capitalised name Row because JSX reads a lowercase
  // tag as a built-in element. In the base text sample the computed key turns each flag into a
  // single boolean prop: 'bold' becomes bold={true} with the other four unset, so the styles are
  // seen one at a time and not combined.
  return (
    <>
      <PageTitle title="What is this screen asking?" description="One sentence explains the question." />
      <Sample name="Headers">
        <Box style={{ marginHorizontal: -layout.gutter }}>
          {Object.values(HeaderBaseVariant).map((variant) => (
            <HeaderBase key={variant} variant={variant}>
              {variant}
            </HeaderBase>
          ))}
        </Box>
      </Sample>
      {Object.entries({ 'One of several': ListItemSelect, 'Any of several': MultiSelectListItem }).map(
        ([kind, Row]) => (
          <Sample key={kind} name={kind}>
            <Box>
              {STATES.map(({ name, ...state }) => (
                <Row key={name} {...state} onPress={nothing}>
                  <ListItemColumn widthType={WidthType.Fill}>
                    <Text>{name}</Text>
                  </ListItemColumn>
                  <ListItemColumn>
                    <Text>$0.41</Text>
                  </ListItemColumn>
                </Row>
              ))}
            </Box>
          </Sample>
        ),
      )}
      <Sample name="With a button">
        <Box>
          <MultiSelectButtonListItem onPress={nothing} buttonProps={{ onButtonClick: nothing, textButton: 'Edit' }}>
            <AssetTokenAvatar name="With halo" imageSource={PICTURE} isHaloEnabled />
            <Text>A picture with its halo</Text>
          </MultiSelectButtonListItem>
          <ListItemAction iconName="Edit" label="Rename" description="Only you see the name" onPress={nothing} />
          <MultichainAddressRow chainId="eip155:1" networkName="Ethereum" address={ADDRESS} />
        </Box>
      </Sample>
      <Sample name="A card that fades in">
        <FadeInView>
          <Card onPress={nothing} style={{ flexDirection: 'row', alignItems: 'center', gap: 12 }}>
            <AvatarFrame includesBorder>
              <Text maxFontSizeMultiplier={1}>1</Text>
            </AvatarFrame>
            <MaskableText isHidden>$12,739.98</MaskableText>
          </Card>
        </FadeInView>
      </Sample>
      <Sample name="Text">
        {Object.entries(TextVariant).map(([name, variant]) => (
          <Text key={name} variant={variant}>
            {name}
          </Text>
        ))}
      </Sample>
      <Sample name="Base text" isRow>
        {(['bold', 'small', 'big', 'link', 'strikethrough'] as const).map((flag) => (
          <BaseText key={flag} {...{ [flag]: true }}>
            {flag}
          </BaseText>
        ))}
      </Sample>
    </>
  );
}
