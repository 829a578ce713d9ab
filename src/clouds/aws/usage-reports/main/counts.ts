/*
 * Reports how many AWS clusters and profiles the catalog holds as telemetry. For each of the two
 * kinds, a computed count is derived from the entities below the AWS root, and an autorun sends it
 * whenever it changes. The tracking starts after the application is loaded and stops when it
 * closes. Both kinds go through the same helpers and differ only in their ids, kind and action.
 */
import { autorun, computed } from "mobx";
import { awsEksRootKind, awsProfileKind } from "#clouds/aws/contracts.ts";
import {
  afterApplicationIsLoadedInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { isLoading } from "#core/utilities/reactive/loadable.ts";
import { kubernetesClusterContextKind } from "#kube/clusters/entities/contracts.ts";
import {
  descendantEntitiesInjectionToken,
  entitiesWithKindInjectionToken,
  entityApiVersion,
} from "#kube/entities/contracts.ts";

/** How many entities of a kind the folder of AWS holds, as far as the catalog knows them. */
export const getAwsEntityCountInjectable = getInjectable({
  id: "get-aws-entity-count",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // The kind is the key of the lifecycle, so those who ask for the same kind share one computed
  // value.
  instantiate: (di, kind) => {
    const roots = di.inject(entitiesWithKindInjectionToken, {
      apiVersion: entityApiVersion,
      kind: awsEksRootKind,
    });

    return computed(() => {
      const [root] = roots.get();
      // Looks below the first root only. Both the root and its descendants are read within the
      // computed, so the count follows when either appears later.
      const found = root && di.inject(descendantEntitiesInjectionToken, root.metadata.uid).get();

      // No root and a list that is still loading both count as 0, so a 0 doesn't prove that the
      // user has none.
      return !found || isLoading(found)
        ? 0
        : found.value.filter((entity) => entity.kind === kind).length;
    });
  },
});

/**
 * Builds a sender for one action; called without a count, it reports 0.
 */
const getSendCountInjectable = (id: string, action: string) =>
  make(id, (di) => (count = 0) => {
    di.inject(tellTelemetryInjectionToken)({
      name: "app",
      action,
      userInteraction: false,
      params: { count },
    });
  });

export const sendAwsClustersCountTelemetryEventInjectable = getSendCountInjectable(
  "send-aws-clusters-count-telemetry-event",
  "aws-clusters-count",
);

export const sendAwsProfilesCountTelemetryEventInjectable = getSendCountInjectable(
  "send-aws-profiles-count-telemetry-event",
  "aws-profiles-count",
);

const getTracking = (
  id: string,
  kind: string,
  send: typeof sendAwsClustersCountTelemetryEventInjectable,
) =>
  getTemporalStartableStoppable({
    id,
    getStartAndGetStopper: (di) => () => {
      const count = di.inject(getAwsEntityCountInjectable, kind);

      // Sends the current count at once, even a 0, and then each new one. Changes of entities that
      // leave the number as it is send nothing, since a computed notifies only when its value
      // differs. The disposer that autorun returns is the stopper.
      return autorun(() => di.inject(send)(count.get()));
    },
    whenToStart: afterApplicationIsLoadedInjectionToken,
    whenToStop: onClosingOfApplicationInjectionToken,
  });

export const trackAwsClustersInjectable = getTracking(
  "track-aws-clusters",
  kubernetesClusterContextKind,
  sendAwsClustersCountTelemetryEventInjectable,
);

export const trackAwsProfilesInjectable = getTracking(
  "track-aws-profiles",
  awsProfileKind,
  sendAwsProfilesCountTelemetryEventInjectable,
);
