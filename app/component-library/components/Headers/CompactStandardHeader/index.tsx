import { HeaderStandard, type HeaderStandardProps } from '@nembra/design-system';

type CompactStandardHeaderProps = HeaderStandardProps;

/** The bar of a screen in a navigator that draws its headers. */
export function CompactStandardHeader({ includesTopInset = true, ...props }: CompactStandardHeaderProps) {
  return <HeaderStandard {...props} includesTopInset={includesTopInset} />;
}

/** A navigator's screen options that put this header above the screen. */
export function getHeaderCompactStandardNavbarOptions(props: CompactStandardHeaderProps) {
  return { header: () => <CompactStandardHeader {...props} /> };
}
