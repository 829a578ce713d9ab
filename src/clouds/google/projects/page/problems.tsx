/*
 * Shows on a project in the navigator why it cannot be listed, and offers the remedy there. Both
 * registrations read the spec of the project's entity. If a sign-in is required, a click on the
 * project or on the button beside it opens the Google dialog for that account; another listing
 * failure gets a warning icon instead.
 */
import { onEntityClickRegistrationInjectionToken } from "#catalog/entities/contracts.ts";
import { navigatorRightIconRegistrationInjectionToken } from "#catalog/navigator/contracts.ts";
import { navigatorUiOrigin } from "#clouds/accounts/page/contracts.ts";
import { gkeProjectKind, parseGkeProjectSpec } from "#clouds/google/contracts.ts";
import { gkeSignInAgainPrompt } from "#clouds/google/errors/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { type Entity, entityApiVersion } from "#kube/entities/contracts.ts";
import { WarningIcon } from "#ui/components/icons/named-icons.tsx";
import { Button } from "#ui/elements/elements.ts";
import { openGoogleSignInModalInjectable } from "./add-modal.tsx";

/**
 * Spread into both registrations, which limits them to entities of projects.
 */
const projectKind = { apiVersion: entityApiVersion, kind: gkeProjectKind };

type OfEntity = { readonly entity: Entity };

/** The account that has to sign in before the project can be listed. */
const findAccountToSignIn = ({ spec }: Entity) => {
  // A spec that cannot be parsed counts as one without problems: both values are undefined, and no
  // sign-in is asked for.
  const { auth, accountId } = parseGkeProjectSpec(spec) ?? {};

  return auth?.kind === "sign-in-required" ? accountId : undefined;
};

export const signInOnClickInjectable = getInjectable({
  id: "sign-in-on-click-on-gke-project",
  injectionToken: onEntityClickRegistrationInjectionToken,
  instantiate: (di) => ({
    ...projectKind,
    // For a project whose sign-in still works, the click does nothing here.
    onClick: ({ target }) => {
      const accountId = findAccountToSignIn(target);

      if (accountId) {
        void di.inject(openGoogleSignInModalInjectable)(navigatorUiOrigin, accountId);
      }
    },
  }),
});

export const gkeProjectProblemInjectable = getInjectable({
  id: "gke-project-problem",
  injectionToken: navigatorRightIconRegistrationInjectionToken,
  instantiate: () => ({
    ...projectKind,
    Icon: ({ entity }: OfEntity) => {
      const openModal = useInject(openGoogleSignInModalInjectable);
      const openLink = useInject(openLinkInBrowserInjectionToken);
      const accountId = findAccountToSignIn(entity);
      const { message, activationUrl } = parseGkeProjectSpec(entity.spec)?.listingFailure ?? {};

      // A required sign-in goes before a listing failure, so the two are not shown together.
      if (accountId) {
        return (
          <Button
            $color="link"
            $font={{ size: "xs", noWrap: true }}
            $tooltip={{ contentText: gkeSignInAgainPrompt, position: "right" }}
            $onClick={() => openModal(navigatorUiOrigin, accountId)}
          >
            Sign in required
          </Button>
        );
      }

      // With an activation address, the message "API is off" becomes "API is off. Click to enable
      // it." and a click opens that address. Without one the icon gets no click handler, and
      // without a message there is no icon.
      return message ? (
        <WarningIcon
          $size="s"
          title={activationUrl ? `${message}. Click to enable it.` : message}
          {...(activationUrl && { $onClick: () => openLink(activationUrl) })}
        />
      ) : null;
    },
  }),
});
