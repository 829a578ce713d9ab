/*
 * Declares the lists and the details of the notification kinds of Flux: alerts, providers and
 * receivers. For each kind, getFluxView takes the columns and getFluxDetails the rows, both with
 * the same declared kind. Columns read the object directly, while rows get the props of the
 * details, from which they take the object and, for links, the rest as the tab.
 */
import {
  alertsKindBunch,
  providersKindBunch,
  receiversKindBunch,
} from "#kube/kinds/flux/notifications.ts";
import { toLines, toLink } from "#resources/details/page/values.tsx";
import { getFluxDetails, getFluxView, secretRow } from "./kind-views.tsx";

export const alertsBunch = getFluxView(alertsKindBunch, [
  ["Provider", 130, (alert) => alert.getProviderRefName()],
  ["Severity", 90, (alert) => alert.getEventSeverity()],
  ["Sources", 200, (alert) => alert.getEventSources().map(({ kind, name }) => `${kind}/${name}`)],
]);

/**
 * The alert gives only the name of its provider, so the link takes the API version and the
 * namespace from the alert itself. Metadata is turned from an object into lines, so { env: "prod"
 * } reads "env: prod".
 */
export const alertDetails = getFluxDetails(alertsKindBunch, {
  rows: [
    [
      "Provider",
      ({ object, ...tab }) =>
        toLink(object.apiVersion, "Provider", object.getProviderRefName(), tab, object.getNs()),
    ],
    ["Severity", ({ object }) => object.getEventSeverity()],
    ["Summary", ({ object }) => object.getSummary()],
    [
      "Sources",
      ({ object }) => toLines(object.getEventSources().map(({ kind, name }) => `${kind} ${name}`)),
    ],
    [
      "Metadata",
      ({ object }) =>
        toLines(
          Object.entries(object.getEventMetadata()).map(([name, value]) => `${name}: ${value}`),
        ),
    ],
    ["Only", ({ object }) => toLines(object.getInclusionList())],
    ["Except", ({ object }) => toLines(object.getExclusionList())],
  ],
});

export const providersBunch = getFluxView(providersKindBunch, [
  ["Type", 100, (provider) => provider.getType()],
  ["Channel", 150, (provider) => provider.getChannel()],
]);

/**
 * The row for the secret is the same one that receivers use, so a change to it shows in both.
 */
export const providerDetails = getFluxDetails(providersKindBunch, {
  rows: [
    ["Type", ({ object }) => object.getType()],
    ["Address", ({ object }) => object.getAddress()],
    ["Channel", ({ object }) => object.getChannel()],
    secretRow,
  ],
});

export const receiversBunch = getFluxView(receiversKindBunch, [
  ["Type", 100, (receiver) => receiver.getType()],
  [
    "Resources",
    200,
    (receiver) => receiver.getResources().map(({ kind, name }) => `${kind}/${name}`),
  ],
]);

/**
 * Resources are written with a space here, as "GitRepository repo", where the list has a slash.
 */
export const receiverDetails = getFluxDetails(receiversKindBunch, {
  rows: [
    ["Type", ({ object }) => object.getType()],
    ["Events", ({ object }) => object.getEvents()],
    [
      "Resources",
      ({ object }) => toLines(object.getResources().map(({ kind, name }) => `${kind} ${name}`)),
    ],
    ["Webhook Path", ({ object }) => object.getWebhookPath()],
    secretRow,
  ],
});
