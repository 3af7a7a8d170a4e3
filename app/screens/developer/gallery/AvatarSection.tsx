/*
 * Lays out the design system's avatars and badges in rows, driven mostly by the library's own
 * size, variant, severity and position values, so a value added there turns up here without an
 * edit. Fixed samples cover what those lists can't: a picture, a broken picture and a site with no
 * name.
 */
import {
  AvatarAccount,
  AvatarAccountVariant,
  AvatarBase,
  AvatarBaseSize,
  AvatarFavicon,
  AvatarIcon,
  AvatarIconSeverity,
  AvatarNetwork,
  AvatarToken,
  BadgeCount,
  BadgeIcon,
  BadgeNetwork,
  BadgeWrapper,
  BadgeWrapperPosition,
} from '@nembra/design-system';
import { Sample } from './Sample';
import { PICTURE } from './samples';

/**
 * Shared by the token, network, account and base rows, so the same sizes can be compared across
 * kinds of avatar.
 */
const SIZES = Object.values(AvatarBaseSize);
/**
 * Fourteen distinct, repeatable strings to show how account pictures vary. The first is 1 * 7919 *
 * 104729 = 829348951, giving 0x316edc57. They are far shorter than a real 40-digit address, and
 * being distinct they also serve as React keys.
 */
const ADDRESSES = Array.from({ length: 14 }, (_, index) => `0x${((index + 1) * 7919 * 104729).toString(16)}`);

/**
 * Account avatars are drawn twice within a variant: many addresses at the default size, then one
 * address at each size. The two lists are separate child arrays, so their keys can't clash. The
 * counts run through 1, 12, 99 and 100 to show one, two and three digits, first at the default
 * size and then at lg.
 */
export function AvatarSection() {
  return (
    <>
      <Sample name="Token" isRow>
        {SIZES.map((size) => (
          <AvatarToken key={size} name="Ethereum" size={size} />
        ))}
        <AvatarToken name="With picture" src={PICTURE} size="lg" />
        <AvatarToken name="Broken picture" src={{ uri: 'data:image/png;base64,AAAA' }} size="lg" />
      </Sample>
      <Sample name="Network" isRow>
        {SIZES.map((size) => (
          <AvatarNetwork key={size} name="Base" size={size} />
        ))}
      </Sample>
      <Sample name="Site" isRow>
        <AvatarFavicon name="harbor.example" size="lg" />
        <AvatarFavicon size="lg" />
        <AvatarFavicon src={PICTURE} size="lg" />
      </Sample>
      {Object.values(AvatarAccountVariant).map((variant) => (
        <Sample key={variant} name={variant} isRow>
          {ADDRESSES.map((address) => (
            <AvatarAccount key={address} address={address} variant={variant} />
          ))}
          {SIZES.map((size) => (
            <AvatarAccount key={size} address="0x3f8A91cE" variant={variant} size={size} />
          ))}
        </Sample>
      ))}
      <Sample name="Icon" isRow>
        {Object.values(AvatarIconSeverity).map((severity) => (
          <AvatarIcon key={severity} iconName="Received" severity={severity} />
        ))}
      </Sample>
      <Sample name="Base: text, border, square" isRow>
        {SIZES.map((size) => (
          <AvatarBase key={size} size={size} fallbackText="a" hasBorder />
        ))}
        {SIZES.map((size) => (
          <AvatarBase key={size} size={size} shape="square" />
        ))}
      </Sample>
      <Sample name="Badges" isRow>
        {Object.values(BadgeWrapperPosition).map((position) => (
          <BadgeWrapper key={position} position={position} badge={<BadgeNetwork name="Base" />}>
            <AvatarToken name="Solana" size="lg" />
          </BadgeWrapper>
        ))}
        <BadgeWrapper badge={<BadgeIcon iconName="CheckBold" />}>
          <AvatarAccount address="0x3f8A91cE" />
        </BadgeWrapper>
      </Sample>
      <Sample name="Counts" isRow>
        {[1, 12, 99, 100].map((count) => (
          <BadgeCount key={count} count={count} />
        ))}
        {[1, 12, 99, 100].map((count) => (
          <BadgeCount key={count} count={count} size="lg" />
        ))}
      </Sample>
    </>
  );
}
