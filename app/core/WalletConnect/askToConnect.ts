import {
  type Caip25CaveatValue,
  EMPTY_AUTHORIZATION,
  getAllScopesFromCaip25CaveatValue,
  toCaip25Permission,
} from '@nembra/caip25';
import { SubjectType } from '@nembra/permission-controller';
import type { Json } from '@nembra/primitives';
import { BuildConstants } from '~/constants/BuildConstants';
import { EngineHolder } from '~/core/Engine/holder';
import { describeClaim, type RemoteClaim } from '~/core/RemoteConnections';
import { enrichCaveatValueByAdapters } from './adapters';
import { doesProposalOrSessionIncludeNamespace, enrichCaveatValueForEip155, type SessionNeeds } from './namespaces';

export type ConnectQuestion = {
  /** The key by which the request guard recognises this question. */
  key: string;
  subject: string;
  claim: RemoteClaim;
  needs: SessionNeeds;
};

/** Shows the connect sheet, on which the user chooses the dapp's accounts and networks. Throws if the user refuses. */
export async function askToConnect({ key, subject, claim, needs }: ConnectQuestion): Promise<void> {
  const { PermissionController, SubjectMetadataController } = EngineHolder.context;
  const name = describeClaim(claim);
  const icon = claim.icon?.startsWith('https://') ? claim.icon : undefined;
  SubjectMetadataController.addSubjectMetadata({
    origin: subject,
    name: name || null,
    iconUrl: icon ?? null,
    subjectType: SubjectType.Website,
  });
  const pageMeta: Record<string, Json> = {
    url: claim.url ?? name,
    title: name,
    channelId: subject,
    analytics: { request_source: BuildConstants.REQUEST_SOURCES.WC },
  };
  await PermissionController.requestPermissions({ origin: subject }, toCaip25Permission(readWish(needs)), {
    metadata: { isEip1193Request: true, pageMeta, requestKey: key },
  });
}

/** A dapp of another kind of chain gets Ethereum only if it asks for it. */
function readWish(proposal: SessionNeeds): Caip25CaveatValue {
  const caveatValue = enrichCaveatValueByAdapters({
    proposal,
    caveatValue: { ...EMPTY_AUTHORIZATION, isMultichainOrigin: false },
  });
  const isForOthers =
    getAllScopesFromCaip25CaveatValue(caveatValue).length > 0 &&
    !doesProposalOrSessionIncludeNamespace(proposal, 'eip155');
  return isForOthers ? caveatValue : enrichCaveatValueForEip155({ proposal, caveatValue });
}
