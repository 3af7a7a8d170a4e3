import { HeaderStandard, type HeaderStandardProps } from '@nembra/design-system';

type CompactStandardHeaderProps = HeaderStandardProps;

/** The header of a screen whose navigator renders the headers. */
export function CompactStandardHeader({ includesTopInset = true, ...props }: CompactStandardHeaderProps) {
  return <HeaderStandard {...props} includesTopInset={includesTopInset} />;
}

/** A navigator's screen options that put this header above the screen. */
export function getHeaderCompactStandardNavbarOptions(props: CompactStandardHeaderProps) {
  return { header: () => <CompactStandardHeader {...props} /> };
}
