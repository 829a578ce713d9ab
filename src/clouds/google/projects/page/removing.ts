import { gkeProjectKind, gkeRemoveProjectChannel } from "#clouds/google/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { disconnectClustersForEntityInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import {
  entityApiVersion,
  requestEntitiesWithKindInjectionToken,
} from "#kube/entities/contracts.ts";
import { confirmInjectionToken } from "#ui/components/modals/confirm-dialog-state.ts";

type Project = { readonly projectId: string; readonly name: string };

export const removeGkeProjectInjectable = make("remove-gke-project", (di) => {
  const showError = di.inject(showErrorNotificationInjectionToken);
  const tell = di.inject(tellTelemetryInjectionToken);

  return async ({ projectId, name }: Project, uiOrigin: string): Promise<void> => {
    const tellOfEnd = (action: string) =>
      tell({ name: "gke-project-remove", action, userInteraction: true, params: { uiOrigin } });
    const projects = await di.inject(requestEntitiesWithKindInjectionToken)({
      apiVersion: entityApiVersion,
      kind: gkeProjectKind,
    });
    const project = projects.find(({ metadata }) => metadata.id === projectId);

    if (project) {
      const disconnectClusters = await di.inject(disconnectClustersForEntityInjectionToken);
      const disconnected = await disconnectClusters(project.metadata.uid);

      if (!disconnected.isOk) {
        tellOfEnd("error");
        showError("Failed to disconnect the project's clusters. Disconnect them and try again.");

        return;
      }
    }

    const removed = await di.inject(requestFromChannelInjectionToken)(gkeRemoveProjectChannel, {
      projectId,
    });

    if (removed.isOk) {
      tellOfEnd("success");
      di.inject(showSuccessNotificationInjectionToken)(`Google Cloud project ${name} removed`);
    } else {
      tellOfEnd("error");
      showError(`Failed to remove Google Cloud project: ${removed.error.message}`);
    }
  };
});

export const askToRemoveGkeProjectInjectable = make("ask-to-remove-gke-project", (di) => {
  const removeGkeProject = di.inject(removeGkeProjectInjectable);

  return async (project: Project, uiOrigin: string): Promise<void> => {
    const isSure = await di.inject(confirmInjectionToken)({
      labelOk: "Remove",
      message: `Remove the project ${project.name} and its clusters from Ostrel? Nothing changes in Google Cloud.`,
    });

    if (isSure) {
      await removeGkeProject(project, uiOrigin);
    }
  };
});
