/*
 * Draws the single steps of installing a Moxel: the connection, the permissions, the progress and
 * the outcome. They hold no decision about what comes next; they report it through callbacks.
 * `Step` gives them a common layout with the Moxel's heading, and `Outcome` builds on it for
 * success and error. Texts that come from outside are shortened with `toForeignText` before they
 * are shown.
 */
import {
  Button,
  ButtonRow,
  FontWeight,
  Icon,
  IconColor,
  Spinner,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import type { MoxelApprovalData } from '@nembra/moxel-utils';
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { strings } from '~/locales/i18n';
import { describeOrigin, OriginTag, useHold } from '~/screens/Confirmations';
import { MoxelHeading } from '../names/MoxelHeading';
import { useMoxelName } from '../names/useMoxelName';
import type { HeldPermission } from '../permissions/describePermission';
import { PermissionList } from '../permissions/PermissionList';
import { MoxelInstallSelectorsIDs as ids } from '../testIds';
import { toForeignText } from '../ui/fitContent';

type StepProps = { data: MoxelApprovalData };

/** Asks whether a site may install a Moxel. */
export function InstallMoxelConnectionRequest({
  data,
  isInstalled = false,
  onCancel,
  onConnect,
}: StepProps & { isInstalled?: boolean; onCancel: () => void; onConnect: () => void }) {
  const name = useMoxelName(data.moxelId);
  // While the hold lasts, only the consent is disabled; the user can cancel at any time.
  const isHeld = useHold();
  // `isInstalled` changes what the site is said to want: to call a Moxel that is there already, or
  // to offer a new one. Only the second case explains what a Moxel is.
  return (
    <Step
      data={data}
      title={strings('moxels.connect_title', { name })}
      testID={ids.CONNECTION_REQUEST}
      actions={
        <Choice onCancel={onCancel}>
          <Button size="lg" isFullWidth isDisabled={isHeld} onPress={onConnect} testID={ids.CONNECT}>
            {strings('moxels.connect')}
          </Button>
        </Choice>
      }
    >
      <AskedBy origin={data.metadata.dappOrigin}>
        {strings(isInstalled ? 'moxels.wants_to_call' : 'moxels.offers')}
      </AskedBy>
      {isInstalled ? null : <Text color={TextColor.TextAlternative}>{strings('moxels.what_is')}</Text>}
    </Step>
  );
}

/** Lists the permissions that the Moxel gets if the user approves. */
export function InstallMoxelPermissionsRequest({
  data,
  permissions,
  connections,
  newVersion,
  onCancel,
  onApprove,
}: StepProps & {
  permissions: Readonly<Record<string, HeldPermission>>;
  /**
   * The other sites that may call the Moxel; the requesting site is expected to be removed by the
   * caller.
   */
  connections: readonly string[];
  /** Set for an update. `permissions` are then only the added ones. */
  newVersion?: string;
  onCancel: () => void;
  onApprove: () => void;
}) {
  const name = useMoxelName(data.moxelId);
  const isHeld = useHold();
  // Sites count as well as permissions: no permissions and one site give 1, so the list is still
  // shown. Only 0 + 0 hides it.
  const isEmpty = Object.keys(permissions).length + connections.length === 0;
  // The version is foreign text placed in a title, so it is limited to 40 before it is inserted.
  const title = newVersion
    ? strings('moxels.update_title', { name, version: toForeignText(newVersion, 40) })
    : strings('moxels.install_title', { name });
  // The wording follows two facts. An update with an empty list says that it only updates, and one
  // with entries announces them. A first install uses one text for both, even if its list is
  // empty.
  return (
    <Step
      data={data}
      title={title}
      testID={ids.PERMISSIONS_REQUEST}
      actions={
        <Choice onCancel={onCancel}>
          <Button size="lg" isFullWidth isDisabled={isHeld} onPress={onApprove} testID={ids.APPROVE}>
            {strings(newVersion ? 'moxels.update' : 'moxels.install')}
          </Button>
        </Choice>
      }
    >
      <AskedBy origin={data.metadata.dappOrigin}>
        {strings(newVersion ? (isEmpty ? 'moxels.updates_only' : 'moxels.updates') : 'moxels.offers_and_asks')}
      </AskedBy>
      {isEmpty ? null : <PermissionList permissions={permissions} connections={connections} />}
    </Step>
  );
}

/**
 * Has no buttons, so closing the sheet is the only way to leave this step. `isInstalling`
 * separates the work after the consent from the fetching before it.
 */
export function InstallMoxelProgress({ data, isInstalling }: StepProps & { isInstalling: boolean }) {
  const tw = useTailwind();
  return (
    <Step data={data} title={strings(isInstalling ? 'moxels.installing' : 'moxels.fetching')}>
      <View style={tw('items-center py-8')}>
        <Spinner />
      </View>
    </Step>
  );
}

export function InstallMoxelSuccess({
  data,
  isUpdate,
  onClose,
}: StepProps & { isUpdate: boolean; onClose: () => void }) {
  // Only the title differs between an installation and an update; the note below it is the same.
  const name = useMoxelName(data.moxelId);
  return (
    <Outcome
      data={data}
      mark={<Icon name="Confirmation" size="xl" color={IconColor.SuccessDefault} />}
      title={strings(isUpdate ? 'moxels.updated' : 'moxels.installed', { name })}
      message={strings('moxels.installed_note')}
      onClose={onClose}
    />
  );
}

/**
 * The message may come from outside the wallet and be long, so it is limited to 600.
 */
export function InstallMoxelError({ data, error, onClose }: StepProps & { error: string; onClose: () => void }) {
  return (
    <Outcome
      data={data}
      mark={<Icon name="Error" size="xl" color={IconColor.ErrorDefault} />}
      title={strings('moxels.not_installed')}
      message={toForeignText(error, 600)}
      onClose={onClose}
    />
  );
}

/**
 * Success and error share one test id and one OK button. What `onClose` does, accept or reject, is
 * up to the caller.
 */
function Outcome({
  data,
  mark,
  title,
  message,
  onClose,
}: StepProps & { mark: ReactNode; title: string; message: string; onClose: () => void }) {
  return (
    <Step
      data={data}
      title={title}
      mark={mark}
      testID={ids.OUTCOME}
      actions={
        <Button size="lg" isFullWidth onPress={onClose} testID={ids.OK}>
          {strings('controls.ok')}
        </Button>
      }
    >
      <Text color={TextColor.TextAlternative}>{message}</Text>
    </Step>
  );
}

function Step({
  data,
  title,
  mark,
  actions,
  testID,
  children,
}: StepProps & {
  title: string;
  /**
   * Stands between the heading and the title; the outcomes use it for their icon.
   */
  mark?: ReactNode;
  /** Stay visible below the content, which scrolls. */
  actions?: ReactNode;
  testID?: string;
  children: ReactNode;
}) {
  const tw = useTailwind();
  // The scroll view does not grow, so a short step stays small. The outer view can shrink, so a
  // long list of permissions scrolls while the buttons remain below it.
  return (
    <View testID={testID} style={[tw('shrink'), { minHeight: 200 }]}>
      <ScrollView style={{ flexGrow: 0 }} contentContainerStyle={tw('gap-4 px-6 pt-4')}>
        <MoxelHeading moxelId={data.moxelId} />
        {mark}
        <Text variant={TextVariant.DisplayMd} accessibilityRole="header">
          {title}
        </Text>
        {children}
      </ScrollView>
      {actions ? <View style={tw('px-6 pt-4')}>{actions}</View> : null}
    </View>
  );
}

/** The site's name, and what it requests. */
function AskedBy({ origin, children }: { origin: string; children: string }) {
  const tw = useTailwind();
  // The site's name runs into the sentence, so the text passed as `children` has to read on from
  // it. The tag repeats the origin in its own form underneath.
  return (
    <View style={tw('items-start gap-2')}>
      <Text color={TextColor.TextAlternative}>
        <Text fontWeight={FontWeight.Medium}>{describeOrigin(origin)}</Text> {children}
      </Text>
      <OriginTag origin={origin} />
    </View>
  );
}

/**
 * Puts Cancel first and the consent, passed as `children`, second. The connection and permission
 * steps both use it, so their Cancel buttons have the same test id.
 */
function Choice({ onCancel, children }: { onCancel: () => void; children: ReactNode }) {
  return (
    <ButtonRow>
      <Button size="lg" variant="secondary" isFullWidth onPress={onCancel} testID={ids.CANCEL}>
        {strings('controls.cancel')}
      </Button>
      {children}
    </ButtonRow>
  );
}
