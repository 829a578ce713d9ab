/*
 * Checks a race between two uses of the dialog that share one state. A cluster is still being
 * created when its dialog is closed and the install command of another cluster is opened. The
 * creation then finishes late, and its command must not replace the one on display.
 */
import { expect, it } from "vitest";
import { createSpaceClusterInjectionToken } from "#account/platform/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { showCheckedErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { openInstallCommandDialogInjectionToken } from "./contracts.ts";
import * as addCluster from "./page/add-cluster.ts";
import * as installCommand from "./page/install-command.ts";

it("never shows the command for one cluster in the dialog of another", async () => {
  const di = createContainer("window");
  registerInjectablesFromModules(di, [addCluster, installCommand]);
  // Resolved by hand, so that the test decides when the creation ends.
  const created = Promise.withResolvers<{ readonly id: string }>();
  substitute(di, createSpaceClusterInjectionToken, (() => created.promise) as never);
  substitute(di, sendMessageToChannelInjectionToken, () => {});
  // Throws what would otherwise be shown as a notification, so that an error isn't passed over.
  substitute(di, showCheckedErrorNotificationInjectionToken, (error) => {
    throw error;
  });
  // The command names its cluster, which tells the final assertion whose command is shown.
  substitute(
    di,
    installCommand.getAgentInstallCommandInjectable,
    async ({ clusterId }) => `install agent of ${clusterId}`,
  );
  const state = di.inject(addCluster.addClusterDialogStateInjectable);
  di.inject(addCluster.openAddClusterDialogInjectable)("lab");
  // Not awaited: the creation has to be under way while the dialog closes and opens again.
  const adding = di.inject(addCluster.addClusterToSpaceInjectable)("slow", "us");
  di.inject(addCluster.closeAddClusterDialogInjectable)();

  const opening = di.inject(openInstallCommandDialogInjectionToken)({
    spaceName: "lab",
    clusterId: "other",
    clusterName: "other",
  });
  created.resolve({ id: "slow" });
  // Both have to be done before the check, or the late creation could still change the state after
  // it.
  await Promise.all([adding, opening]);

  expect(state.get().installCommand).toBe("install agent of other");
});
