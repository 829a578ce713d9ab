import { disconnectAndRemoveAccountInjectionToken } from "#clouds/accounts/page/contracts.ts";
import { gkeProjectKind, gkeRemoveProjectChannel } from "#clouds/google/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { confirmInjectionToken } from "#ui/components/modals/confirm-dialog-state.ts";

type Project = { readonly projectId: string; readonly name: string };

export const removeGkeProjectInjectable = make(
  "remove-gke-project",
  (di) =>
    ({ projectId, name }: Project, uiOrigin: string): Promise<void> =>
      di.inject(disconnectAndRemoveAccountInjectionToken)({
        kind: gkeProjectKind,
        id: projectId,
        remove: () =>
          di.inject(requestFromChannelInjectionToken)(gkeRemoveProjectChannel, { projectId }),
        eventName: "gke-project-remove",
        uiOrigin,
        messages: {
          notDisconnected:
            "Failed to disconnect the project's clusters. Disconnect them and try again.",
          removed: `Google Cloud project ${name} removed`,
          notRemoved: (reason) => `Failed to remove Google Cloud project: ${reason}`,
        },
      }),
);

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
