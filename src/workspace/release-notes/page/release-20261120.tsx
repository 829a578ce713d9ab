/*
 * Holds the notes of one release and contributes them under the token from which the tab collects
 * releases. Most items go through `illustrated`, which turns the imported file of a picture into a
 * full address and wraps the text in a paragraph. A closing item about the forum is added only if
 * the build has a setting for it. Items appear in the order of the array. The tab uses their
 * headers as React keys, so two items of a release must not share one.
 */
import type { ReactNode } from "react";
import { getInjectable } from "#core/container/injectable.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { BrowserLink } from "#ui/components/links/links.tsx";
import { preferencesNavigationTargetKind } from "#workspace/preferences/contracts.ts";
import { type ReleaseNoteItem, releaseNotesInjectionToken } from "../contracts.ts";
import admissionPolicy from "./pictures/admission-policy.png";
import aiDriving from "./pictures/ai-driving.png";
import aiTool from "./pictures/ai-tool.png";
import argoCd from "./pictures/argo-cd.png";
import comparison from "./pictures/comparison.png";
import costs from "./pictures/costs.png";
import flux from "./pictures/flux.png";
import gkeOverview from "./pictures/gke-overview.png";
import marketplace from "./pictures/marketplace.png";
import newExtension from "./pictures/new-extension.png";
import routes from "./pictures/routes.png";
import sideBySide from "./pictures/side-by-side.png";
import tabInWindow from "./pictures/tab-in-window.png";
import { ClusterPageLink, PlaceLink } from "./place-link.tsx";

/**
 * Names a page of the preferences by its id and leaves the rest to navigation. The id is a plain
 * string, so the compiler doesn't notice if a page is renamed: the ids used below,
 * "external-tools" and "extensions", have to be kept in step with the pages by hand.
 */
const PreferencesLink = ({
  pageId,
  children,
}: {
  readonly pageId: string;
  readonly children: ReactNode;
}) => (
  <PlaceLink place={{ kind: preferencesNavigationTargetKind, params: { pageId } }}>
    {children}
  </PlaceLink>
);

/** Pictures lie beside the script, and not beside each page. `npm run pictures` takes them. */
const illustrated = (
  header: string,
  file: string,
  alternativeText: string,
  description: ReactNode,
): ReleaseNoteItem => ({
  header,
  image: { source: new URL(file, import.meta.url).href, alternativeText },
  description: <p>{description}</p>,
});

/**
 * Returns a list and not an item, so that the caller can spread it: with a forum it adds one item
 * at the end, and with an empty setting it adds nothing, not even a gap. The item has no picture,
 * which is why it is written out here and doesn't go through `illustrated`, where a file is
 * required.
 */
const getMore = (forum: string) =>
  forum
    ? [
        {
          header: "And more",
          description: (
            <p>
              All enhancements and fixes of this release are in the{" "}
              <BrowserLink to={forum}>Ostrel Forums</BrowserLink>.
            </p>
          ),
        },
      ]
    : [];

/**
 * Nothing in the tab names this release. It renders whatever is registered under the token, so
 * another release is a further injectable like this one, in a module of its own, and this one can
 * stay as it is.
 */
export const releaseNotes20261120Injectable = getInjectable({
  id: "release-notes-2026-11-20",
  injectionToken: releaseNotesInjectionToken,
  // The descriptions passed to `illustrated` are fragments of text, bold words and links, since
  // they end up inside one `<p>`: a paragraph or another block element within them would be
  // invalid HTML. Where a sentence breaks across lines before or after an element, `{" "}` keeps
  // the space that JSX would otherwise drop. A text with a `ClusterPageLink` has to read well
  // without the link too, as its words are merely bold while no cluster is current. The `date` is
  // used for sorting as text, so month and day need two digits.
  instantiate: (di) => ({
    date: "2026-11-20",
    items: [
      illustrated(
        "See what you change before you save it",
        comparison,
        "The YAML of a deployment beside the one that the cluster has",
        <>
          While you edit an object, <b>Compare with the saved object</b> shows both side by side.
          You can go on typing there.
        </>,
      ),
      illustrated(
        "Your AI tool beside your cluster",
        aiTool,
        "An AI tool in the dock, below the deployments that it is asked about",
        <>
          The button at the top right starts the AI tool that you use anyway, with your account, in
          a terminal that knows the cluster in front of you. Choose the tool in the{" "}
          <PreferencesLink pageId="external-tools">external tools</PreferencesLink>.
        </>,
      ),
      illustrated(
        "AI tools can see and drive Ostrel",
        aiDriving,
        "The preferences of external tools, with the switch for AI tools",
        <>
          If you let it, an AI tool looks at the window with you, clicks and types. You see each
          step and can stop it at any time. It is off until you switch it on, under <b>AI Tools</b>{" "}
          in the <PreferencesLink pageId="external-tools">external tools</PreferencesLink>.
        </>,
      ),
      illustrated(
        "Argo CD at a glance",
        argoCd,
        "The dashboard of Argo CD, with an application that needs attention",
        <>
          The <ClusterPageLink path="/argocd">dashboard of Argo CD</ClusterPageLink> tells which
          applications are out of sync or in trouble, and why. You can sync them from there.
        </>,
      ),
      illustrated(
        "What holds Flux up",
        flux,
        "The dashboard of Flux, with a kustomization that fails",
        <>
          The <ClusterPageLink path="/flux">dashboard of Flux</ClusterPageLink> puts what fails on
          top, with the message of its controller.
        </>,
      ),
      illustrated(
        "What your clusters cost",
        costs,
        "The costs of a cluster by namespace",
        <>
          <ClusterPageLink path="/cost-monitoring">Cost Monitoring</ClusterPageLink> shows what each
          namespace costs, and what nobody uses. It takes the figures of OpenCost or Kubecost, or
          estimates them from Prometheus.
        </>,
      ),
      illustrated(
        "Extensions from the marketplace",
        marketplace,
        "The marketplace of extensions",
        <>
          Find and install extensions under <b>Extensions</b> in the tree. Which of them run is up
          to you, in their <PreferencesLink pageId="extensions">preferences</PreferencesLink>.
        </>,
      ),
      illustrated(
        "Extensions of your own",
        newExtension,
        "The dialog in which a new extension begins",
        <>
          <b>Create extension</b> makes a project that runs at once and follows each change of its
          code. Your AI tool finds instructions beside it.
        </>,
      ),
      illustrated(
        "An overview of your GKE clusters",
        gkeOverview,
        "The overview of a cluster in a project of Google Cloud",
        <>
          Sign in to Google under <b>GKE</b> in the tree, and the clusters of your projects are
          there, each with its <ClusterPageLink path="/overview">overview</ClusterPageLink>.
        </>,
      ),
      illustrated(
        "Two views side by side",
        sideBySide,
        "A list of deployments beside the events of the same cluster",
        <>
          Drag a tab to the side, or choose <b>Move tab to the side</b>: each half has tabs of its
          own.
        </>,
      ),
      illustrated(
        "Tabs in windows of their own",
        tabInWindow,
        "A window that shows the nodes of a cluster and nothing else",
        <>
          Drag a tab out of the window, or choose <b>Open in new window</b> in its menu. It is there
          again after a restart.
        </>,
      ),
      illustrated(
        "What admission policies say",
        admissionPolicy,
        "The details of a policy, with its rules and its bindings",
        <>
          The details of{" "}
          <ClusterPageLink path="/apis/admissionregistration.k8s.io/validatingadmissionpolicies">
            admission policies
          </ClusterPageLink>{" "}
          show what they match and check, and where they are bound.
        </>,
      ),
      illustrated(
        "Routes of the Gateway API",
        routes,
        "The details of an HTTP route, with its rules and backends",
        <>
          <ClusterPageLink path="/apis/gateway.networking.k8s.io/httproutes">
            HTTP routes
          </ClusterPageLink>{" "}
          and their kin tell which requests go where, and whether their gateways have accepted them.
        </>,
      ),
      ...getMore(di.inject(buildSettingInjectionToken, "OSTREL_FORUM")),
    ],
  }),
});
