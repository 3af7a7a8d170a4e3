/*
 * Lays out the design system's buttons: the main button in each variant and size, then icon
 * buttons, text buttons, main actions and spinners. The component holds no state, and apart from a
 * copy handler that resolves to undefined it passes no handlers, so the samples show looks and
 * pressed states without leading anywhere. Variants and sizes are read from the library's own
 * objects and follow them.
 */
import {
  Button,
  ButtonIcon,
  ButtonIconSize,
  ButtonRow,
  ButtonSize,
  ButtonVariant,
  CopyButton,
  MainActionButton,
  Spinner,
  TextButton,
} from '@nembra/design-system';
import { Sample } from './Sample';

/**
 * Within a variant the plain button stands alone at full width, and the disabled, loading and
 * danger ones share a row, where three labels must fit side by side. The long German label tests
 * the opposite strain, one button with more text than usual. CopyButton's onCopy is async to give
 * it a promise to wait on.
 */
export function ButtonSection() {
  return (
    <>
      {Object.entries(ButtonVariant).map(([name, variant]) => (
        <Sample key={name} name={name}>
          <Button variant={variant} isFullWidth>
            Continue
          </Button>
          <ButtonRow>
            <Button variant={variant} isFullWidth isDisabled>
              Disabled
            </Button>
            <Button variant={variant} isFullWidth isLoading>
              Loading
            </Button>
            <Button variant={variant} isFullWidth isDanger>
              Danger
            </Button>
          </ButtonRow>
        </Sample>
      ))}
      <Sample name="Sizes" isRow>
        {Object.values(ButtonSize).map((size) => (
          <Button key={size} size={size} variant={ButtonVariant.Secondary} startIconName="Edit">
            Edit
          </Button>
        ))}
      </Sample>
      <Sample name="Side by side">
        <ButtonRow>
          <Button variant={ButtonVariant.Secondary} isFullWidth>
            Cancel
          </Button>
          <Button isFullWidth>Confirm</Button>
        </ButtonRow>
      </Sample>
      <Sample name="Long label">
        <Button isFullWidth>Ich habe meine Wiederherstellungsphrase aufgeschrieben</Button>
      </Sample>
      <Sample name="Icon buttons" isRow>
        {Object.values(ButtonIconSize).map((size) => (
          <ButtonIcon key={size} size={size} iconName="Setting" accessibilityLabel="Settings" />
        ))}
        <ButtonIcon iconName="Setting" accessibilityLabel="Settings" isDisabled />
        <CopyButton copyText="0x3f8A" onCopy={async () => undefined} accessibilityLabel="Copy address" />
      </Sample>
      <Sample name="Words to press" isRow>
        <TextButton>Forgot password?</TextButton>
        <TextButton endIconName="Export">Explorer</TextButton>
        <TextButton isDisabled>Disabled</TextButton>
      </Sample>
      <Sample name="Main actions">
        <ButtonRow>
          <MainActionButton iconName="Add" label="Buy" />
          <MainActionButton iconName="Send" label="Send" />
          <MainActionButton iconName="Received" label="Receive" />
          <MainActionButton iconName="MoreHorizontal" label="More" isDisabled />
        </ButtonRow>
      </Sample>
      <Sample name="Spinner" isRow>
        <Spinner />
        <Spinner color="primary-default" spinnerIconProps={{ size: 'xl' }} />
      </Sample>
    </>
  );
}
