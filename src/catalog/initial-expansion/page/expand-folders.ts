/*
 * Finds certain top folders of the navigator by their entity kind and opens them one after
 * another. A search watches the reactive tree until the folder turns up, its time runs out or the
 * application closes. What it finds goes straight to the opener, which ignores undefined, so a
 * folder that never came needs no check in between.
 */
import {
  openNavigatorNodeInjectionToken,
  subTreeInjectionToken,
} from "#catalog/navigator/contracts.ts";
import { gracefulApplicationCloseSignalInjectionToken } from "#core/application/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { findCompositeBy } from "#core/utilities/contributions/composite.ts";
import { waitUntilDefined } from "#core/utilities/reactive/wait-until-defined.ts";
import { autoDiscoveredEntityKind } from "#kube/clusters/entities/contracts.ts";
import { localKubeConfigsKind } from "#kube/kubeconfigs/contracts.ts";

/** Gives the uid of the one entity of a kind, or nothing if there is none within the time. */
export const waitToFindNavigatorSingletonNodeIdInjectable = make(
  "wait-to-find-navigator-singleton-node-id",
  async (di) => {
    const subTree = await di.inject(subTreeInjectionToken);
    const closing = di.inject(gracefulApplicationCloseSignalInjectionToken);

    // Without a time limit only the closing of the application ends the search. The limit counts
    // from this call and not from the start of the application.
    return async (entityKind: string, timeLimit?: number): Promise<string | undefined> => {
      const entity = await waitUntilDefined(
        () => findCompositeBy(subTree.get(), ({ kind }) => kind === entityKind)?.value,
        {
          signal: AbortSignal.any([
            closing,
            ...(timeLimit === undefined ? [] : [AbortSignal.timeout(timeLimit)]),
          ]),
        },
      );

      return entity.isOk ? entity.value.metadata.uid : undefined;
    };
  },
);

export const openNavigatorNodeIfInjectable = make("open-navigator-node-if", async (di) => {
  const openNode = await di.inject(openNavigatorNodeInjectionToken);

  return (uid: string | undefined) => {
    if (uid !== undefined) {
      openNode(uid);
    }
  };
});

/** How long to wait for the folder of a cloud that the user may not have, in milliseconds. */
export const waitForTimeoutMsInjectable = make("wait-for-timeout-ms", () => 5_000);

/** Shows the clusters without a click. */
export const expandInitialNavigatorFoldersInjectable = make(
  "expand-initial-navigator-folders",
  async (di) => {
    const waitToFind = await di.inject(waitToFindNavigatorSingletonNodeIdInjectable);
    const open = await di.inject(openNavigatorNodeIfInjectable);
    const timeLimit = di.inject(waitForTimeoutMsInjectable);

    return async () => {
      // Each search starts when the one before it has ended, so the five seconds for the last
      // folder begin only after the first two searches. Those have no limit and wait for their
      // folders.
      open(await waitToFind(autoDiscoveredEntityKind));
      open(await waitToFind(localKubeConfigsKind));
      open(await waitToFind("AWSEKSRoot", timeLimit));
    };
  },
);
