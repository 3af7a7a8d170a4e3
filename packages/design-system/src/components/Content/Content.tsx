import { memo, type ReactNode } from 'react';
import { View, type ViewProps } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { FontWeight } from '../../fonts/fontFace';
import { layout } from '../../tokens/layout';
import { useIsTextEnlarged } from '../../useTextScale';
import { TextOrChildren } from '../Box/TextOrChildren';
import type { Steps } from '../Box/types';
import { TextColor, type TextProps, TextVariant } from '../Text/types';

/** `OneLine` has the height of a setting, `TwoLines` that of a token with its picture. */
export const ContentVariant = { OneLine: 'one-line', TwoLines: 'two-lines' } as const;
export type ContentVariant = (typeof ContentVariant)[keyof typeof ContentVariant];

export type ContentProps = ViewProps & {
  variant?: ContentVariant;
  /** The picture at the start of the row. */
  avatar?: ReactNode;
  startAccessory?: ReactNode;
  /** The gap between the start accessory and the text, in steps of 4 points. */
  accessoryGap?: Steps;
  title?: ReactNode;
  titleProps?: Partial<TextProps>;
  titleEndAccessory?: ReactNode;
  description?: ReactNode;
  descriptionProps?: Partial<TextProps>;
  descriptionEndAccessory?: ReactNode;
  /** The amount beside the title. */
  value?: ReactNode;
  valueProps?: Partial<TextProps>;
  subvalue?: ReactNode;
  subvalueProps?: Partial<TextProps>;
  endAccessory?: ReactNode;
  twClassName?: string;
};

/**
 * The highest share of the row for the amount. A token's symbol can have any length, and must not hide the rest of
 * the row.
 */
const MOST_OF_ROW = '62%';

/**
 * A list row with a picture, two texts at the start and two amounts at the end. The amounts are never cut. The texts,
 * which may contain figures too, are cut only after their second line.
 */
export const Content = memo(function Content({
  variant = ContentVariant.TwoLines,
  avatar,
  startAccessory,
  accessoryGap = 4,
  title,
  titleProps,
  titleEndAccessory,
  description,
  descriptionProps,
  descriptionEndAccessory,
  value,
  valueProps,
  subvalue,
  subvalueProps,
  endAccessory,
  twClassName,
  style,
  ...props
}: ContentProps) {
  const tw = useTailwind();
  // Enlarged text needs the whole width: the amounts are then placed below the texts, and nothing is cut.
  const isStacked = useIsTextEnlarged();
  const isTwoLines = variant === ContentVariant.TwoLines;
  const whole = isStacked && { numberOfLines: undefined };
  const numberOfLines = isStacked ? undefined : 1;
  const strong = { variant: TextVariant.BodyMd, fontWeight: FontWeight.Medium, numberOfLines };
  const quiet = { variant: TextVariant.BodySm, color: TextColor.TextAlternative, numberOfLines };
  const shrink = { flexShrink: 1, minWidth: 0 };
  const hasValues = value !== undefined || subvalue !== undefined;

  return (
    <View
      {...props}
      style={[
        tw('flex-row items-center py-2', twClassName),
        { minHeight: isTwoLines ? layout.row : layout.button, gap: accessoryGap * layout.step },
        style,
      ]}
    >
      {avatar ? <View>{avatar}</View> : null}
      {startAccessory ? <View>{startAccessory}</View> : null}
      <View style={[tw('flex-1', !isStacked && 'flex-row items-center'), { gap: isStacked ? 4 : 16 }]}>
        <View style={tw(isStacked ? '' : 'flex-1', !isTwoLines && !isStacked && 'flex-row items-center gap-2')}>
          <View style={tw('flex-row items-center gap-1.5 shrink')}>
            <TextOrChildren
              textProps={{ ...strong, numberOfLines: 2, ...titleProps, ...whole, style: [shrink, titleProps?.style] }}
            >
              {title}
            </TextOrChildren>
            {titleEndAccessory}
          </View>
          {description !== undefined ? (
            <View style={tw('flex-row items-center gap-1.5 shrink')}>
              <TextOrChildren
                textProps={{
                  ...quiet,
                  numberOfLines: 2,
                  ...descriptionProps,
                  ...whole,
                  style: [shrink, descriptionProps?.style],
                }}
              >
                {description}
              </TextOrChildren>
              {descriptionEndAccessory}
            </View>
          ) : null}
        </View>
        {hasValues ? (
          <View
            style={
              isStacked ? tw('flex-row flex-wrap items-baseline gap-x-3') : [tw('items-end'), { maxWidth: MOST_OF_ROW }]
            }
          >
            <TextOrChildren textProps={{ ...strong, ...valueProps }}>{value}</TextOrChildren>
            <TextOrChildren textProps={{ ...quiet, ...subvalueProps }}>{subvalue}</TextOrChildren>
          </View>
        ) : null}
      </View>
      {endAccessory ? <View>{endAccessory}</View> : null}
    </View>
  );
});
