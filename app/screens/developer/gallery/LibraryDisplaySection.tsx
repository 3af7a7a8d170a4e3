/*
 * Shows the parts of the app's own component library that mainly display things: avatars, badges,
 * tags, banners, cells, a balance card, a fact row and a loader. There is no state; fixed props at
 * the top of the module feed the avatar and cell samples, and the remaining values stand inline.
 * Badge positions, tag colours, severities, tip logos and cell variants are read from the
 * library's objects, so those rows grow with them.
 */
import { Box } from '@nembra/design-system';
import { Avatar, type AvatarProps, AvatarSize } from '~/component-library/components/Avatars/Avatar';
import { AvatarStack } from '~/component-library/components/Avatars/AvatarStack';
import { BadgeContainer, BadgePosition } from '~/component-library/components/Badges/BadgeContainer';
import { BadgeNotifications } from '~/component-library/components/Badges/BadgeNotifications';
import { NetworkBadge } from '~/component-library/components/Badges/NetworkBadge';
import {
  Banner,
  BannerAlertSeverity,
  BannerTipLogoType,
  BannerVariant,
} from '~/component-library/components/Banners/Banner';
import { AccountBalance } from '~/component-library/components/Cards/AccountBalance';
import { Cell, CellVariant } from '~/component-library/components/Cells/Cell';
import { Loader } from '~/component-library/components/Loader';
import { KeyValueRow } from '~/component-library/components/Rows/KeyValueRow';
import { SimpleTag } from '~/component-library/components/Tags/SimpleTag';
import { TagBase, TagSeverity } from '~/component-library/components/Tags/TagBase';
import { TagColor, TagColored } from '~/component-library/components/Tags/TagColored';
import { TagUrl } from '~/component-library/components/Tags/TagUrl';
import { Sample } from './Sample';
import { ADDRESS, nothing } from './samples';

/**
 * Kept apart from the list below because the cells use the same account as their avatar.
 */
const ACCOUNT: AvatarProps = { variant: 'Account', accountAddress: ADDRESS };
/**
 * One entry per kind of avatar. The row uses variant as its React key, so a second entry of the
 * same kind would clash. There are five entries against a stack limit of three, so the stack
 * sample shows what happens past its limit. The Favicon entry carries neither a name nor a
 * picture, which shows that avatar with nothing to draw from.
 */
const AVATARS: AvatarProps[] = [
  ACCOUNT,
  { variant: 'Token', name: 'USDC' },
  { variant: 'Network', name: 'Base' },
  { variant: 'Favicon' },
  { variant: 'Icon', name: 'Wallet' },
];

/**
 * Cells differ by variant in two props: the tag is given only to Display, and isSelected is true
 * except for SelectWithMenu, so selected and unselected looks both appear. One badge sample omits
 * the position and gets the container's default. The second site tag is a long address whose
 * familiar beginning is not its real domain, which lies at the end; it shows how the tag treats
 * text that doesn't fit. The loader stands in a box of fixed height, which gives it a bounded
 * space on a scrolling page.
 */
export function LibraryDisplaySection() {
  return (
    <>
      <Sample name="Avatars" isRow>
        {AVATARS.map((props) => (
          <Avatar key={props.variant} {...props} size={AvatarSize.Lg} />
        ))}
        <AvatarStack avatarPropsList={AVATARS} maxStackedAvatars={3} />
      </Sample>
      <Sample name="Badges" isRow>
        {Object.values(BadgePosition).map((position) => (
          <BadgeContainer key={position} badgePosition={position} badgeElement={<NetworkBadge name="Base" />}>
            <Avatar variant="Token" name="USDC" size={AvatarSize.Lg} />
          </BadgeContainer>
        ))}
        <BadgeContainer badgeElement={<BadgeNotifications iconName="Received" />}>
          <Avatar variant="Token" name="USDC" size={AvatarSize.Lg} />
        </BadgeContainer>
      </Sample>
      <Sample name="Tags" isRow>
        <SimpleTag>Simple</SimpleTag>
        {Object.values(TagColor).map((color) => (
          <TagColored key={color} color={color}>
            {color}
          </TagColored>
        ))}
        {Object.values(TagSeverity).map((severity) => (
          <TagBase key={severity} severity={severity}>
            {severity}
          </TagBase>
        ))}
      </Sample>
      <Sample name="Site">
        <TagUrl label="app.example.org" iconName="Lock" cta={{ label: 'Change', onPress: nothing }} />
        <TagUrl label="https://app.example.org.secure-login.account-check.elsewhere.example" />
      </Sample>
      <Sample name="Banners">
        <Banner
          variant={BannerVariant.Alert}
          severity={BannerAlertSeverity.Warning}
          title="This node is slow"
          description="Payments may take longer."
          actionButtonProps={{ variant: 'Link', label: 'Choose another', onPress: nothing }}
          onClose={nothing}
        />
        {Object.values(BannerTipLogoType).map((logoType) => (
          <Banner
            key={logoType}
            variant={BannerVariant.Tip}
            logoType={logoType}
            title="Did you know?"
            description="One recovery phrase brings back all its accounts."
          />
        ))}
      </Sample>
      <Sample name="Cells">
        {Object.values(CellVariant).map((variant) => (
          <Cell
            key={variant}
            variant={variant}
            avatarProps={ACCOUNT}
            title={variant}
            secondaryText="0x3f8A…91b2"
            tagLabel={variant === CellVariant.Display ? 'Imported' : undefined}
            isSelected={variant !== CellVariant.SelectWithMenu}
            buttonProps={{ onButtonClick: nothing, accessibilityLabel: 'More' }}
          />
        ))}
      </Sample>
      <Sample name="Card and facts">
        <AccountBalance
          accountName="Everyday"
          networkName="Base"
          avatarProps={{ accountAddress: ADDRESS }}
          badgeProps={{ name: 'Base' }}
          balanceLabel="Balance"
          balance="2.41"
          nativeCurrency="ETH"
        />
        <KeyValueRow field={{ label: 'Network fee' }} value={{ label: '$0.41', icon: { name: 'Gas' } }} />
      </Sample>
      <Sample name="Loader">
        <Box twClassName="h-12">
          <Loader />
        </Box>
      </Sample>
    </>
  );
}
