/*
 * Watches the clusters shared by the signed-in user and offers the install command when one of
 * them loses its connection. A MobX reaction turns the entities into a list of unreachable ids,
 * and each id that is new to the list is checked by a request for whether its agent is deployed.
 * The dialog opens only if the answer is no and no other modal is in the way.
 */
import { reaction } from "mobx";
import { ostrelIdUserIdInjectionToken } from "#core/account/contracts.ts";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { clusterEntityKind } from "#kube/clusters/entities/contracts.ts";
import { entitiesWithKindInjectionToken } from "#kube/entities/contracts.ts";
import {
  isSpacesClusterDeployedChannel,
  isSpacesClusterEntity,
} from "#spaces/catalog/contracts.ts";
import { openInstallCommandDialogInjectionToken } from "#spaces/cluster-dialogs/contracts.ts";
import { isModalShown } from "#ui/components/modals/modal.tsx";

/** Gives whoever shared a cluster the command again when it can't be reached for want of its agent. */
export const offerMissingAgentsInjectable = make("following-of-missing-agents", (di) => {
  const userId = di.inject(ostrelIdUserIdInjectionToken);
  const entities = di.inject(entitiesWithKindInjectionToken, clusterEntityKind);

  // Looks the cluster up again by its id, because the reaction passes on ids alone. If the entity
  // is no longer there, nothing is offered.
  const offer = async (clusterId: string) => {
    const cluster = entities
      .get()
      .filter(isSpacesClusterEntity)
      .find(({ metadata }) => metadata.id === clusterId);

    if (!cluster) {
      return;
    }

    const { metadata, spec } = cluster;
    const { spaceName } = spec;
    // A failed request counts as deployed, so an unanswered question never opens the dialog. The
    // modal check comes after this await so that it sees a modal that was opened in the meantime.
    const isDeployed = await di
      .inject(requestFromChannelInjectionToken)(isSpacesClusterDeployedChannel, {
        spaceName,
        clusterId,
      })
      // What keeps the platform from answering keeps the cluster from being reached, too.
      .catch(() => true);

    // The user may be about to copy the command for another cluster.
    if (!isDeployed && !isModalShown()) {
      await di.inject(openInstallCommandDialogInjectionToken)({
        spaceName,
        clusterId,
        clusterName: metadata.name,
      });
    }
  };

  // Returns the function that starts the reaction, and that function returns MobX's disposer. A
  // reaction does not run its effect for the first value, so clusters that are already unreachable
  // at the start are offered only after they have left the list and come back.
  return () =>
    reaction(
      () =>
        entities
          .get()
          .filter(isSpacesClusterEntity)
          .filter(
            ({ spec, status }) =>
              status?.phase === "connection-error" && spec.createdById === userId.get(),
          )
          .map(({ metadata }) => metadata.id),
      (unreachable, before) => {
        // The mapped array is new on each evaluation, so the effect can run without any new id.
        // Comparing with the previous list keeps the offer to one per loss of connection: from
        // ["a"] to ["a", "b"], only "b" is offered.
        for (const clusterId of unreachable.filter((id) => !before.includes(id))) {
          void offer(clusterId);
        }
      },
    );
});

export const offerMissingAgentsInstant = getInstantInjectableBunch({
  id: "offer-missing-agents",
  windows: ["application"],
  run: { instantiate: (di) => di.inject(offerMissingAgentsInjectable) },
});
