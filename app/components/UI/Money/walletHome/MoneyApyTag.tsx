import { Skeleton, Tag, TagSeverity } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { useVaultApy } from '../queries/useVaultApy';

/** The money account's yearly rate. Hidden while it is unknown. */
export function MoneyApyTag({ testID, skeletonTestID }: { testID: string; skeletonTestID: string }) {
  const { apyText, isLoading } = useVaultApy();
  if (isLoading) return <Skeleton height={20} width={64} testID={skeletonTestID} />;
  return apyText ? (
    <Tag severity={TagSeverity.Success} testID={testID}>
      {strings('money.apy', { apy: apyText })}
    </Tag>
  ) : null;
}
