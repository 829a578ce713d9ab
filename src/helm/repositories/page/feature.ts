/*
 * Registers the dialog's component together with the state and actions behind it, and names the
 * features that these draw on: helm's api, dialogs, path inputs, notifications, logging and the
 * application's root. When either module injects something new, the feature that provides it
 * belongs in this list.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { helmApiFeature } from "#helm/feature.ts";
import { pathInputFeature } from "#ui/components/inputs/feature.ts";
import { dialogFeature } from "#ui/components/modals/feature.ts";
import { notificationsFeature } from "#workspace/notifications/page/feature.ts";
import { reactApplicationFeature } from "#workspace/window-root/page/feature.ts";
import * as addDialog from "./add-dialog.tsx";
import * as customRepository from "./custom-repository.ts";

/** Lets users add repositories of charts. */
export const helmRepoAddDialogFeature = getFeature({
  id: "helm-repo-add-dialog",
  register: (di) => registerInjectablesFromModules(di, [addDialog, customRepository]),
  dependencies: [
    helmApiFeature,
    dialogFeature,
    loggerFeature,
    notificationsFeature,
    pathInputFeature,
    reactApplicationFeature,
  ],
});
