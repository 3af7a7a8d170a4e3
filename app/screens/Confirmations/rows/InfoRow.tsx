import {
  FontWeight,
  Skeleton,
  Text,
  TextColor,
  TextOrChildren,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { CopyButton } from './CopyButton';

export const InfoRowVariant = { Default: 'default', Small: 'small' } as const;
export type InfoRowVariant = (typeof InfoRowVariant)[keyof typeof InfoRowVariant];

export type InfoRowProps = {
  label?: string;
  /** Shown beside the label, or instead of it. */
  labelChildren?: ReactNode;
  /** Shown below the label. */
  detail?: ReactNode;
  children?: ReactNode;
  copyText?: string;
  valueOnNewLine?: boolean;
  rowVariant?: InfoRowVariant;
  testID?: string;
};

export function InfoRow({
  label,
  labelChildren,
  detail,
  children,
  copyText,
  valueOnNewLine,
  rowVariant,
  testID,
}: InfoRowProps) {
  const tw = useTailwind();
  const isSmall = rowVariant === InfoRowVariant.Small;
  const variant = isSmall ? TextVariant.BodySm : TextVariant.BodyMd;
  // Beside its label, an enlarged amount would break between its digits.
  const isStacked = useIsTextEnlarged() && !valueOnNewLine;
  const value = (
    <TextOrChildren
      textProps={{
        variant,
        fontWeight: isSmall || valueOnNewLine ? FontWeight.Regular : FontWeight.Medium,
        twClassName: valueOnNewLine ? undefined : 'shrink text-right',
      }}
    >
      {children}
    </TextOrChildren>
  );
  return (
    <View testID={testID} style={tw('justify-center', isSmall ? 'py-1' : 'min-h-12 py-2')}>
      <View style={tw(isStacked ? 'gap-1' : 'flex-row items-center justify-between gap-4')}>
        <View style={isStacked ? undefined : { maxWidth: '60%' }}>
          <View style={tw('flex-row flex-wrap items-center gap-2')}>
            {label ? (
              <Text variant={variant} color={TextColor.TextAlternative}>
                {label}
              </Text>
            ) : null}
            {labelChildren}
          </View>
          {detail}
        </View>
        <View style={tw('flex-row items-center justify-end gap-1', !isStacked && 'flex-1')}>
          {valueOnNewLine ? null : value}
          {copyText ? <CopyButton copyText={copyText} /> : null}
        </View>
      </View>
      {valueOnNewLine ? value : null}
    </View>
  );
}

export function InfoRowSkeleton({ testId }: { testId?: string }) {
  return (
    <InfoRow rowVariant={InfoRowVariant.Small} testID={testId} labelChildren={<Skeleton width={100} height={20} />}>
      <Skeleton width={80} height={20} />
    </InfoRow>
  );
}
