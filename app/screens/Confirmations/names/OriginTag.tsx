import { Tag, TagSeverity } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { isUnverifiableOrigin } from '~/util/origins';

/** A tag for a requester whose name could not be verified. */
export function OriginTag({
  origin,
  isUnverified = isUnverifiableOrigin(origin),
  twClassName = 'self-start',
}: OriginTagProps) {
  if (!hasOriginTag(origin, isUnverified)) return null;
  return (
    <Tag
      severity={isInsecure(origin) ? TagSeverity.Danger : TagSeverity.Warning}
      startIconName="Warning"
      twClassName={twClassName}
    >
      {strings(isInsecure(origin) ? 'confirm.origin.insecure' : 'confirm.origin.unverified')}
    </Tag>
  );
}

type OriginTagProps = { origin: string; isUnverified?: boolean; twClassName?: string };

export const hasOriginTag = (origin: string, isUnverified: boolean) => isUnverified || isInsecure(origin);

const isInsecure = (origin: string) => origin.startsWith('http://');
