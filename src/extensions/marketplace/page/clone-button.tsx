/*
 * Offers a button that clones the repository of an extension, and a link for getting Git where
 * that is what stands in the way. The cloning service says whether cloning can be done, while the
 * shared marketplace actions do the work. After a successful clone the button closes the details
 * window.
 */
import { observer } from "mobx-react";
import { useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { localExtensionCloningInjectionToken } from "#extensions/local/contracts.ts";
import type { Listing } from "#extensions/registry/contracts.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { ContentCopyIcon } from "#ui/components/icons/named-icons.tsx";
import { BrowserLink } from "#ui/components/links/links.tsx";
import { useRespondFromModal } from "#ui/components/modal-stack/contracts.ts";
import { publicExtensionActionsInjectable } from "./actions.ts";
import { publicExtensionDetailsModalKind } from "./opening-details.ts";
import { tellOfMarketplaceInjectable } from "./telemetry.ts";

/**
 * The origin is passed on with the clone action and with the report of the opened link.
 */
type Props = { readonly listing: Listing; readonly uiOrigin: string };

const gitDownloadPage = "https://git-scm.com/downloads";

/** The services that clone extensions: at most one, while that can be done. */
export const cloningServicesInjectable = make("cloning-services-of-marketplace", (di) =>
  di.injectMany(localExtensionCloningInjectionToken),
);

/** Copies the sources of an extension to this computer, for whoever wants to change it. */
export const CloneButton = observer(({ listing: { name, links }, uiOrigin }: Props) => {
  // With no service registered the list is empty and this is undefined, which hides the button
  // below.
  const [cloning] = useInject(cloningServicesInjectable);
  const { clone } = useInject(publicExtensionActionsInjectable);
  const tell = useInject(tellOfMarketplaceInjectable);
  const [isRunning, setIsRunning] = useState(false);
  const close = useRespondFromModal(publicExtensionDetailsModalKind);
  const repositoryUrl = links.repository;

  // Stands after the hooks, since React needs the same hooks in the same order at each render.
  if (!cloning || !repositoryUrl) {
    return null;
  }

  // Undefined as long as the service has not found out. Reading it here makes the observer render
  // again when the answer comes.
  const availability = cloning.availabilityFor(name).get();
  const isGitMissing =
    availability && !availability.available && availability.because === "git-missing";
  // The order matters: not known yet, possible, forbidden with the reason that the service gives,
  // and for what remains the text about Git.
  const getTooltip = () => {
    if (!availability) {
      return "Looking for Git.";
    }

    if (availability.available) {
      return "Copies its sources to this computer, builds them and opens them for editing.";
    }

    return availability.because === "forbidden"
      ? availability.reason
      : "Cloning needs Git, which is not installed.";
  };

  // An availability that is still unknown disables the button just like a refusal does.
  return (
    <>
      <PlainButton
        Icon={ContentCopyIcon}
        $enabled={availability?.available === true && !isRunning}
        $tooltip={getTooltip()}
        $onClick={async () => {
          // Disables the button while the clone runs, so a second click can't start another one.
          setIsRunning(true);

          try {
            // A falsy answer leaves the details open, so the user can try again from the same
            // place.
            if (await clone({ name, repositoryUrl, uiOrigin })) {
              close();
            }
          } finally {
            // In a finally block, so the button comes back to life even when cloning throws.
            setIsRunning(false);
          }
        }}
      >
        {isRunning ? "Cloning" : "Clone"}
      </PlainButton>
      {isGitMissing && (
        <BrowserLink
          to={gitDownloadPage}
          onLinkOpened={() =>
            tell("open-link", true, { extensionName: name, link: "install-git", uiOrigin })
          }
        >
          Install Git
        </BrowserLink>
      )}
    </>
  );
});
