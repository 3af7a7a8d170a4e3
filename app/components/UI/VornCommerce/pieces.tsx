import {
  BannerAlert,
  BannerAlertSeverity,
  ButtonIconSize,
  CopyButton,
  FontFamily,
  FontWeight,
  IconColor,
  IconName,
  KeyValueRow,
  KeyValueRowVariant,
  Spinner,
  Tag,
  TagSeverity,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { VornTokenIcon } from '~/components/UI/VornProgramme';
import type { VornWorkflowScope } from '~/core/VornWorkflows';
import { strings } from '~/locales/i18n';
import { ClipboardHelper } from '~/util/clipboard';
import { writeAmount, writeQuantity } from '~/util/vorn/write-amounts';
import { describeWorkflowError } from './describeWorkflowError';
import type { StatusTone } from './statusTone';
import { VornCommerceSelectorsIDs as IDs } from './testIds';
import type { CommerceProps } from './types';
import type { VornWorkflowsInUse } from './useVornWorkflows';

export { writeAmount, writeQuantity };

const LOOK: Record<StatusTone, { severity: TagSeverity; icon: IconName }> = {
  success: { severity: TagSeverity.Success, icon: IconName.Check },
  error: { severity: TagSeverity.Danger, icon: IconName.CircleX },
  warning: { severity: TagSeverity.Warning, icon: IconName.Clock },
  info: { severity: TagSeverity.Info, icon: IconName.Info },
};

type StatusHeaderProps = {
  title: string;
  status: string;
  words: string;
  tone: StatusTone;
  isSyncing?: boolean;
  /** The header belongs to a section that has its own heading. */
  isPart?: boolean;
};

/** Title and status of an order, redemption or claim. */
export function StatusHeader({ title, status, words, tone, isSyncing, isPart }: StatusHeaderProps) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row flex-wrap items-center justify-between gap-x-3 gap-y-2')}>
      <Text
        variant={isPart ? TextVariant.BodyMd : TextVariant.SectionHeading}
        fontWeight={isPart ? FontWeight.Medium : undefined}
        accessibilityRole="header"
        style={tw('shrink')}
      >
        {title}
      </Text>
      <View style={tw('flex-row items-center gap-2')}>
        {isSyncing ? <Spinner testID="vorn-status-syncing" /> : null}
        <Tag
          severity={LOOK[tone].severity}
          startIconName={LOOK[tone].icon}
          accessible
          accessibilityRole="text"
          accessibilityLabel={`${title}: ${words}`}
          testID={`vorn-status-badge-${status.toLowerCase()}`}
        >
          {words}
        </Tag>
      </View>
    </View>
  );
}

/** Says that the wallet's records could not be read, with a button to try again. */
export function LoadFailure({ workflows, isConnected }: Pick<CommerceProps, 'workflows' | 'isConnected'>) {
  const { error, errorSource, isOld, isLoaded, isLoading, isRefreshing, refresh } = workflows;
  const loadError = errorSource === 'load' ? error : undefined;
  if (!isConnected || !(loadError || isOld)) return null;
  return (
    <BannerAlert
      severity={BannerAlertSeverity.Warning}
      description={loadError && !isLoaded ? describeWorkflowError(loadError) : strings('ecosystem.old')}
      actionButtonLabel={strings('vorn.try_again')}
      actionButtonOnPress={refresh}
      actionButtonProps={{ isLoading: isLoading || isRefreshing }}
      testID={`${IDs.MESSAGE}load`}
    />
  );
}

/** The error or progress of one part of the page. */
export function ScopeMessage({ workflows, scope }: { workflows: VornWorkflowsInUse; scope: VornWorkflowScope }) {
  const { error, errorAction, errorScope } = workflows;
  // After a rejection by the user no message is needed: the page shows how to continue.
  const isRejection = (error as { code?: unknown } | undefined)?.code === 'USER_REJECTED';
  if (!error || isRejection || errorScope !== scope) return null;
  return (
    <BannerAlert
      severity={BannerAlertSeverity.Warning}
      description={describeWorkflowError(error, errorAction)}
      testID={IDs.MESSAGE + scope}
    />
  );
}

/** A long text, shortened, with a button to copy it. */
export function CopyRow({ label, text }: { label: string; text: string }) {
  return (
    <KeyValueRow
      variant={KeyValueRowVariant.Input}
      keyLabel={label}
      value={shorten(text)}
      valueTextProps={{ fontFamily: FontFamily.Mono }}
      valueEndAccessory={<CopyText label={label} text={text} />}
    />
  );
}

export function CopyText({ label, text }: { label: string; text: string }) {
  return (
    <CopyButton
      copyText={text}
      onCopy={ClipboardHelper.setString}
      accessibilityLabel={strings('ecosystem.copy', { what: label })}
      size={ButtonIconSize.Sm}
      iconColor={IconColor.PrimaryDefault}
    />
  );
}

export const shorten = (text: string): string => (text.length > 13 ? `${text.slice(0, 6)}…${text.slice(-4)}` : text);

type TokenRowProps = {
  symbol: string;
  title: string;
  detail?: string;
  share?: string;
  value?: string;
  testID?: string;
};

/** One token of a payment, with its amount and share. */
export function TokenRow({ symbol, title, detail, share, value, testID }: TokenRowProps) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  const worth = (
    <View style={tw('flex-row items-center gap-3')}>
      {share ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {share}
        </Text>
      ) : null}
      {value ? <Text fontWeight={FontWeight.Medium}>{value}</Text> : null}
    </View>
  );
  return (
    <View style={tw('min-h-14 flex-row items-center gap-3 py-1')} testID={testID}>
      <View testID={`vorn-dual-payment-icon-${symbol}`}>
        <VornTokenIcon symbol={symbol} />
      </View>
      <View style={tw('flex-1')}>
        <Text fontWeight={FontWeight.Medium}>{title}</Text>
        {detail ? (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {detail}
          </Text>
        ) : null}
        {isEnlarged ? worth : null}
      </View>
      {isEnlarged ? null : worth}
    </View>
  );
}
