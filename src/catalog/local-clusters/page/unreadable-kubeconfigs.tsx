/*
 * Makes kubeconfigs that can't be used stand out in the navigator, with a warning icon, a tooltip
 * and an error notification on click. The tooltip and the notification share one text, built from
 * the entity's spec.
 */
import { onEntityClickRegistrationInjectionToken } from "#catalog/entities/contracts.ts";
import {
  navigatorLeftIconRegistrationInjectionToken,
  navigatorNodeTooltipInjectionToken,
} from "#catalog/navigator/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { type Entity, entityApiVersion } from "#kube/entities/contracts.ts";
import {
  type UnreadableKubeconfig,
  unreadableKubeconfigKind,
} from "#kube/kubeconfigs/contracts.ts";
import { WarningIcon } from "#ui/components/icons/named-icons.tsx";

const ofKind = { apiVersion: entityApiVersion, kind: unreadableKubeconfigKind };

/**
 * The cast relies on the registrations below, which are all limited to the unreadable kind. With a
 * context name the message blames that context, and with an empty or missing one the whole file.
 */
const describe = ({ spec }: Entity) => {
  const { filePath, contextName, reason } = spec as UnreadableKubeconfig;

  return contextName
    ? `The context "${contextName}" of ${filePath} can't be used: ${reason}`
    : `${filePath} can't be read: ${reason}`;
};

export const unreadableKubeconfigIconInjectable = getInjectable({
  id: "unreadable-kubeconfig-icon",
  injectionToken: navigatorLeftIconRegistrationInjectionToken,
  instantiate: () => ({ ...ofKind, Icon: () => <WarningIcon $size="m" $color="warning" /> }),
});

export const unreadableKubeconfigTooltipInjectable = getInjectable({
  id: "unreadable-kubeconfig-tooltip",
  injectionToken: navigatorNodeTooltipInjectionToken.for(unreadableKubeconfigKind),
  instantiate: () => describe,
});

/** Shows the fault on a click, too, for who has no pointer, and to copy it. */
export const tellOfUnreadableKubeconfigInjectable = getInjectable({
  id: "tell-of-unreadable-kubeconfig",
  injectionToken: onEntityClickRegistrationInjectionToken,
  instantiate: (di) => ({
    ...ofKind,
    // The id comes from the entity's uid, so repeated clicks on one entry use the same id and
    // different entries don't share one.
    onClick: ({ target }) =>
      di.inject(showErrorNotificationInjectionToken)(describe(target), {
        id: `unreadable ${target.metadata.uid}`,
      }),
  }),
});
