/*
 * Lists options in a floating sheet and reports the one that the user presses. The caller decides
 * when the sheet exists: it mounts it to open it, and removes it when onClose is called.
 * FloatingSheet supplies the close function that each row uses.
 */
import { Touchable, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { FloatingSheet } from './FloatingSheet';

/**
 * The key identifies the option in the list and for the selection, so it must be unique; the value
 * can be of any type and is never compared.
 */
export type SheetOption<Value> = { key: string; value: Value; drawn: ReactNode; disabled?: boolean };

/** The options of a selector in a list, with the selected one marked. */
export function OptionSheet<Value>({
  title,
  options,
  selectedKey,
  onSelect,
  onClose,
}: {
  title: string;
  options: SheetOption<Value>[];
  /**
   * If undefined, or equal to no key, no row is marked.
   */
  selectedKey: string | undefined;
  onSelect: (value: Value) => void;
  onClose: () => void;
}) {
  const tw = useTailwind();
  return (
    <FloatingSheet title={title} onClose={onClose}>
      {(close) =>
        options.map(({ key, value, drawn, disabled }) => {
          const isSelected = key === selectedKey;
          return (
            <Touchable
              key={key}
              testID="moxel-ui-renderer__selector-item"
              isDisabled={disabled}
              aria-selected={isSelected}
              onPress={() => {
                // Pressing the selected option again reports it too. The sheet is then closed
                // through its own ref, not by calling onClose here.
                onSelect(value);
                close();
              }}
              style={[
                tw('w-full flex-row items-center px-6 py-2', isSelected && 'bg-primary-muted'),
                { minHeight: 48 },
                disabled && { opacity: 0.5 },
              ]}
              pressedStyle={tw('bg-muted')}
            >
              <View style={tw('flex-1')}>{drawn}</View>
              {isSelected ? (
                <View
                  style={[tw('absolute rounded-full bg-primary-default'), { left: 4, top: 4, bottom: 4, width: 4 }]}
                />
              ) : null}
            </Touchable>
          );
        })
      }
    </FloatingSheet>
  );
}
