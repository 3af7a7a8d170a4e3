/*
 * Draws the parts of a Moxel's interface that show content and take no input, from banners and
 * info rows to cards and collapsible sections. The components work from their props and report
 * nothing back. The one kind of state is an open flag, which the tooltip and the collapsible
 * section each keep for themselves. Props that accept a string or a node are checked, because
 * React Native requires strings to sit inside a Text.
 */
import {
  BannerAlert,
  BannerAlertSeverity,
  Box,
  type BoxProps,
  Icon,
  IconColor,
  type IconProps,
  IconSize,
  Text,
  TextColor,
  type TextProps,
  TextVariant,
  Touchable,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import { type ReactNode, useState } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { strings } from '~/locales/i18n';
import { MoxelUIImage } from './MoxelUIImage';

/**
 * Used as the key of both LEFT_COLORS and ROW_GROUNDS, so a new variant needs an entry in each.
 */
type Variant = 'default' | 'critical' | 'warning';

export const MoxelUIIcon = (props: IconProps) => <Icon {...props} />;

/**
 * The keys match what the banner mapper produces: it turns 'danger' into 'Error' and capitalizes
 * the others, so 'info' becomes 'Info'. Any other name gives an undefined severity.
 */
const SEVERITIES: Readonly<Record<string, BannerAlertSeverity>> = {
  Error: BannerAlertSeverity.Danger,
  Info: BannerAlertSeverity.Info,
  Success: BannerAlertSeverity.Success,
  Warning: BannerAlertSeverity.Warning,
};

export function MoxelUIBanner({
  severity,
  title,
  children,
}: {
  severity: string;
  title: string | null;
  children?: ReactNode;
}) {
  return (
    <BannerAlert severity={SEVERITIES[severity]} title={title ?? undefined}>
      {children}
    </BannerAlert>
  );
}

export function MoxelUISpinner() {
  const colors = useThemeColors();
  // Without alignSelf the indicator would stretch across a column and be drawn in its middle.
  return (
    <ActivityIndicator
      size="large"
      color={colors['primary-default']}
      accessibilityLabel={strings('controls.loading')}
      style={{ alignSelf: 'flex-start' }}
    />
  );
}

export function MoxelUIDivider() {
  const colors = useThemeColors();
  // The line has no content that could give it a width, so it has to stretch across its column.
  return <View style={{ height: 1, alignSelf: 'stretch', backgroundColor: colors['border-muted'] }} />;
}

/**
 * Colours for a string on the left. The right one keeps the default text colour in every variant.
 */
const LEFT_COLORS = {
  default: TextColor.TextAlternative,
  critical: TextColor.ErrorDefault,
  warning: TextColor.WarningDefault,
};

/** A muted value followed by the main one. */
export function ConfirmInfoRowValueDouble({
  left,
  right,
  variant = 'default',
}: {
  left?: ReactNode;
  right?: ReactNode;
  variant?: Variant;
}) {
  const tw = useTailwind();
  // Strings are wrapped in Text, and other nodes are drawn as they come, so the variant does not
  // recolour a node on the left.
  return (
    <View style={tw('shrink flex-row flex-wrap items-center justify-end gap-1')}>
      {typeof left === 'string' ? <Text color={LEFT_COLORS[variant]}>{left}</Text> : left}
      {typeof right === 'string' ? <Text>{right}</Text> : right}
    </View>
  );
}

/**
 * The tinted grounds add side padding to keep the text off their edge. The default row has none,
 * so its text lines up with the content around it.
 */
const ROW_GROUNDS = { default: '', critical: 'bg-error-muted px-2', warning: 'bg-warning-muted px-2' };

export function MoxelUIInfoRow({
  label,
  variant = 'default',
  tooltip,
  children,
}: {
  label: string;
  variant?: Variant;
  tooltip?: string;
  children?: ReactNode;
}) {
  const tw = useTailwind();
  // The row may wrap. If the value moves to a second line, its automatic left margin still holds
  // it at the right edge.
  return (
    <View style={tw('flex-row flex-wrap items-center justify-between gap-4 rounded-lg', ROW_GROUNDS[variant])}>
      <View style={[tw('shrink flex-row items-center gap-1'), { minHeight: 38 }]}>
        <Text color={TextColor.TextAlternative} twClassName="shrink">
          {label}
        </Text>
        {tooltip ? <MoxelUITooltip content={<Text>{tooltip}</Text>} /> : null}
      </View>
      <View style={tw('ml-auto shrink items-end')}>{children}</View>
    </View>
  );
}

/** The explanation opens below the text: a popover could cover the wallet's own content. */
export function MoxelUITooltip({ content, children }: { content?: ReactNode; children?: ReactNode }) {
  const tw = useTailwind();
  // Each tooltip has its own flag, so several explanations can be open at once.
  const [isOpen, setIsOpen] = useState(false);
  // The children stay outside the Touchable: a press on them does not toggle the explanation, and
  // a link among them keeps its own press.
  return (
    <View style={tw('shrink gap-1')}>
      <View style={tw('flex-row items-center gap-1')}>
        {children}
        <Touchable
          accessibilityLabel={strings('moxels.explain')}
          aria-expanded={isOpen}
          drawnSize={20}
          onPress={() => setIsOpen(!isOpen)}
        >
          <Icon name="Info" size={IconSize.Sm} color={IconColor.IconAlternative} />
        </Touchable>
      </View>
      {isOpen ? <View style={tw('rounded-lg bg-muted p-2')}>{content}</View> : null}
    </View>
  );
}

export function MoxelUICard({
  title,
  image,
  description,
  value,
  extra,
}: {
  title?: ReactNode;
  image?: string;
  description?: string;
  value?: string;
  extra?: string;
}) {
  const tw = useTailwind();
  // Shared by the description and the extra value, so that both secondary lines look alike.
  const quiet: Partial<TextProps> = { variant: TextVariant.BodySm, color: TextColor.TextAlternative };
  // A missing or empty image, description, value or extra takes no space. The title is drawn
  // whenever it is given, as text or as a ready node.
  return (
    <View style={tw('min-h-14 flex-row items-center gap-3')}>
      {image ? <MoxelUIImage value={image} width={32} height={32} borderRadius={999} /> : null}
      <View style={tw('flex-1')}>
        {typeof title === 'string' ? <Text>{title}</Text> : title}
        {description ? <Text {...quiet}>{description}</Text> : null}
      </View>
      <View style={tw('shrink items-end')}>
        {value ? <Text>{value}</Text> : null}
        {extra ? <Text {...quiet}>{extra}</Text> : null}
      </View>
    </View>
  );
}

export function MoxelUICollapsibleSection({
  label,
  isLoading,
  isExpanded = false,
  children,
  ...layout
}: BoxProps & { label: string; isLoading?: boolean; isExpanded?: boolean }) {
  const tw = useTailwind();
  // The prop sets just the initial state. If it changes while the section is mounted, the section
  // stays as the user left it.
  const [isOpen, setIsOpen] = useState(isExpanded);
  // Closing unmounts the children, so local state in them, such as an open tooltip, is lost. While
  // loading, the spinner replaces the arrow, but a press still toggles the section. The remaining
  // props lay out the inner Box and not the frame.
  return (
    <View style={tw('overflow-hidden rounded-lg bg-section px-4 py-2')}>
      <Touchable
        aria-expanded={isOpen}
        accessibilityLabel={label}
        onPress={() => setIsOpen(!isOpen)}
        style={tw('min-h-11 flex-row items-center justify-between gap-2')}
      >
        <Text twClassName="shrink">{label}</Text>
        {isLoading ? (
          <ActivityIndicator />
        ) : (
          <Icon name={isOpen ? 'ArrowUp' : 'ArrowDown'} color={IconColor.IconAlternative} />
        )}
      </Touchable>
      {isOpen ? (
        <Box {...layout} style={{ paddingBottom: 8 }}>
          {children}
        </Box>
      ) : null}
    </View>
  );
}
