import { Button, ButtonSize, ListItem, Text, TextButton, TextColor, useTailwind } from '@nembra/design-system';
import { getIntlDateTimeFormatter } from '@nembra/primitives';
import { getVornPositionAvailable, isFinalVornStatus, type VornPosition } from '@nembra/vorn-protocol';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { CollapsibleSection } from '~/components/UI/VornProgramme';
import { locale, strings } from '~/locales/i18n';
import { formatVornInputAmount } from '~/util/vorn';
import { AmountField } from './AmountField';
import { EntryProblem } from './EntryProblem';
import { ScopeMessage, StatusHeader, writeAmount } from './pieces';
import { readVornEntry } from './readVornEntry';
import { getStatusTone } from './statusTone';
import { EcosystemSelectorsIDs, VornCommerceSelectorsIDs as IDs } from './testIds';
import type { CommerceProps } from './types';
import { useMaskHeld } from './useMaskHeld';

/** The VORN positions opened by orders, with a form to withdraw from them. */
export function PositionsSection(props: CommerceProps) {
  const tw = useTailwind();
  const { config, workflows } = props;
  const { positions, release } = workflows;
  const held = positions?.filter((position) => getVornPositionAvailable(position) > 0n);
  const total = held?.reduce((sum, position) => sum + getVornPositionAvailable(position), 0n);
  const maskHeld = useMaskHeld();
  const value = total === undefined ? undefined : `${maskHeld(writeAmount(total, config.vornDecimals))} VORN`;
  return (
    <CollapsibleSection
      label={strings('ecosystem.positions.title')}
      value={value}
      testID={EcosystemSelectorsIDs.POSITIONS}
    >
      <View style={tw('gap-4')}>
        {release ? (
          <StatusHeader
            title={strings('ecosystem.positions.release', {
              amount: writeAmount(release.vornAmount, config.vornDecimals),
            })}
            status={release.status}
            words={strings(`ecosystem.payout.${getPayoutStage(release.status)}`)}
            tone={getStatusTone(release.status)}
            isPart
          />
        ) : null}
        <ScopeMessage workflows={workflows} scope="release" />
        {held === undefined ? (
          <Text color={TextColor.TextAlternative}>{strings('ecosystem.unknown')}</Text>
        ) : held.length === 0 ? (
          <Text color={TextColor.TextAlternative}>{strings('ecosystem.positions.none')}</Text>
        ) : (
          held.map((position) => <Position key={position.id} {...props} position={position} />)
        )}
      </View>
    </CollapsibleSection>
  );
}

export function getPayoutStage(status: string): 'done' | 'failed' | 'under_way' {
  if (!isFinalVornStatus(status)) return 'under_way';
  return getStatusTone(status) === 'success' ? 'done' : 'failed';
}

function Position({ config, isConnected, workflows, position }: CommerceProps & { position: VornPosition }) {
  const tw = useTailwind();
  const maskHeld = useMaskHeld();
  const [text, setText] = useState<string>();
  const { vornDecimals } = config;
  const available = getVornPositionAvailable(position);
  const isReleasing = workflows.action === 'release-position';
  const date = getIntlDateTimeFormatter(locale, { dateStyle: 'medium' }).format(Date.parse(position.fundedAt));
  const { raw, problem } = readVornEntry(text ?? '', vornDecimals, { most: available });

  // Clear the amount after each release: otherwise a second press would withdraw the same amount again.
  const releaseId = workflows.release?.id;
  useEffect(() => {
    if (releaseId) setText(undefined);
  }, [releaseId]);
  return (
    <View style={tw('gap-3')}>
      <ListItem
        title={`${maskHeld(writeAmount(available, vornDecimals))} VORN`}
        description={strings('ecosystem.positions.since', { date })}
        onPress={() => setText(text === undefined ? '' : undefined)}
        endAccessory={
          <Text color={TextColor.PrimaryDefault}>
            {strings(text === undefined ? 'ecosystem.positions.take_out' : 'ecosystem.close')}
          </Text>
        }
        testID={`${EcosystemSelectorsIDs.POSITIONS}-${position.id}`}
      />
      {text === undefined ? null : (
        <>
          <AmountField
            label={strings('ecosystem.positions.amount')}
            text={text}
            onChange={setText}
            symbol="VORN"
            isDisabled={isReleasing}
            testID={IDs.RELEASE_AMOUNT}
          />
          <TextButton isDisabled={isReleasing} onPress={() => setText(formatVornInputAmount(available, vornDecimals))}>
            {strings('ecosystem.all')}
          </TextButton>
          {problem ? <EntryProblem problem={problem} symbol="VORN" decimals={vornDecimals} /> : null}
          <Text color={TextColor.TextAlternative}>{strings('ecosystem.positions.where')}</Text>
          <Button
            size={ButtonSize.Lg}
            isFullWidth
            isLoading={isReleasing}
            isDisabled={!isConnected || raw === undefined || Boolean(problem) || workflows.action !== undefined}
            onPress={() => text && workflows.releasePosition(position.id, text)}
            testID={IDs.RELEASE_BUTTON}
          >
            {strings('ecosystem.positions.submit')}
          </Button>
        </>
      )}
    </View>
  );
}
