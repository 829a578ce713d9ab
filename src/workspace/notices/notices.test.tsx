/*
 * Starts the application with the notices feature and a faked fetch, then compares the popover's
 * content, the dot and the logged warnings for each kind of answer.
 */
import { expect, it, vi } from "vitest";
import { fetchInjectionToken, StatusCodeError } from "#core/fetch/contracts.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { getApplicationFakeForBusinessFeature } from "#testing/application-fakes.ts";
import { cloudNotificationsFeature } from "./page/feature.ts";

const notices = [
  { title: "Maintenance", description: "On Sunday" },
  { title: "Release", description: "It is out" },
];

/**
 * Has the two layers of a real answer: the outer result tells whether the request worked, the
 * inner one whether the body could be read.
 */
const respond = (status: number, body: unknown) =>
  result.ok({ status, json: async () => result.ok(body) });

const refused = new StatusCodeError({
  method: "GET",
  pathname: "/",
  status: 404,
  statusText: "Not Found",
  body: undefined,
});

const failed = "[CLOUD-NOTIFICATIONS]: failed loading notifications";
const unexpected = "[CLOUD-NOTIFICATIONS]: unexpected status code";

// Each row holds a name, the answer, the texts expected in the popover and the expected warnings.
// A document without notices is no failure, so it logs nothing.
it.each([
  [
    "notices",
    respond(200, { notifications: notices }),
    ["MaintenanceOn Sunday", "ReleaseIt is out"],
    [],
  ],
  ["a document of another form", respond(200, { news: [] }), ["No new notifications!"], []],
  ["another status", respond(204, {}), ["No new notifications!"], [unexpected]],
  ["a refusal", result.error(refused), ["No new notifications!"], [failed]],
])("shows what the makers tell, given %s", async (_answer, answer, shown, warnings) => {
  const { di, startApplication } = getApplicationFakeForBusinessFeature({
    feature: cloudNotificationsFeature,
  });
  const logWarning = vi.fn();
  di.override(buildSettingInjectionToken, () => "https://ostrel.example/notices.json");
  di.override(fetchInjectionToken, () => async () => answer as never);
  di.override(logWarningInjectionToken, () => logWarning);
  await startApplication();

  // Polled because the notices load asynchronously. The header is left out, so what remains is one
  // element per notice or the single line for none.
  await expect
    .poll(() =>
      Array.from(
        document.querySelectorAll("[popover] > :not(header)"),
        ({ textContent }) => textContent,
      ),
    )
    .toEqual(shown);
  // Two notices give 2 - 1 = 1 dot, and the lone line for none gives 0.
  expect(document.querySelectorAll(".dot")).toHaveLength(shown.length - 1);
  expect(logWarning.mock.calls.map(([message]) => message)).toEqual(warnings);
});
