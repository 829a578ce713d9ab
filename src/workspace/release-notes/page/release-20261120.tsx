import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { BrowserLink } from "#ui/components/links/links.tsx";
import { Button } from "#ui/elements/elements.ts";
import { showPreferencesTabInjectionToken } from "#workspace/preferences/contracts.ts";
import { releaseNotesInjectionToken } from "../contracts.ts";
import applications from "./pictures/applications.png";
import logs from "./pictures/logs.png";
import preferences from "./pictures/preferences.png";
import sideBySide from "./pictures/side-by-side.png";

/** Pictures lie beside the script, and not beside each page. */
const beside = (file: string) => new URL(file, import.meta.url).href;

const PreferencesLink = () => {
  const showPage = useInject(showPreferencesTabInjectionToken);

  return (
    <Button role="link" $color="link" $font={{ underline: true }} $onClick={() => showPage("app")}>
      preferences
    </Button>
  );
};

export const releaseNotes20261120Injectable = getInjectable({
  id: "release-notes-2026-11-20",
  injectionToken: releaseNotesInjectionToken,
  instantiate: () => ({
    date: "2026-11-20",
    items: [
      {
        header: "Two views side by side",
        image: {
          source: beside(sideBySide),
          alternativeText: "A list of deployments beside the events of the same cluster",
        },
        description: (
          <p>
            Drag a tab to the side, or choose <b>Move tab to the side</b>: each half has tabs of its
            own. A tab that you drag out of the window gets a window to itself.
          </p>
        ),
      },
      {
        header: "Applications in place of single workloads",
        image: { source: beside(applications), alternativeText: "The applications of a cluster" },
        description: (
          <p>
            Workloads that belong together by their labels are one application, with its pods, its
            version and the addresses at which it is reached. <b>Applications</b> stand at the top
            of each cluster.
          </p>
        ),
      },
      {
        header: "Logs of a whole deployment",
        image: { source: beside(logs), alternativeText: "The logs of a pod in the dock" },
        description: (
          <p>
            Open the logs of a workload, and the lines of all its pods come together, in their
            order.
          </p>
        ),
      },
      {
        header: "Preferences in one place",
        image: {
          source: beside(preferences),
          alternativeText: "The preferences, at the page about terminals",
        },
        description: (
          <p>
            Themes, fonts, the shell of terminals, proxies and what you are connected with are all
            in the <PreferencesLink />, which <b>Ctrl+,</b> opens.
          </p>
        ),
      },
      {
        header: "And more",
        description: (
          <p>
            All enhancements and fixes of this release are in the{" "}
            <BrowserLink to="https://forums.ostrel.example">Ostrel Forums</BrowserLink>.
          </p>
        ),
      },
    ],
  }),
});
