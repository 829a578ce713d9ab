/*
 * Checks what the application sends to a telemetry service and a survey service, using local web
 * services that record the requests they get. The first test connects two clusters, quits and
 * counts the events that arrived; the other two look at when the survey's script is fetched and
 * what its frame can reach. The services start before the application, because their addresses go
 * into its environment.
 */
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { startStandIn } from "./cluster/stand-in/start-stand-in.ts";
import { openApplication } from "./open-application.ts";
import { startWebService } from "./services/start-web-service.ts";

/**
 * A request can carry several events, so the batches are flattened: two requests with one and
 * three events give four names, in order of arrival. Other paths are dropped before parsing, so
 * their bodies need not be JSON.
 */
const getEvents = (
  requests: readonly { readonly url?: string | undefined; readonly body: string }[],
) =>
  requests
    .filter(({ url }) => url === "/v1/batch")
    .flatMap(({ body }) => JSON.parse(body).batch as readonly { readonly event: string }[])
    .map(({ event }) => event);

it.each([
  ["answers", () => ({}), 2],
  ["never answers", () => undefined, 2],
])(
  "tells of clusters that the user quits with, when the service %s",
  async (_how, answer, count) => {
    const cluster = await startStandIn();
    onTestFinished(cluster.stop);
    const service = await startWebService(answer);
    onTestFinished(service.stop);
    // Puts a second context, for the same cluster and user, above the line that starts with
    // current-context, so that the tree has two entries to connect. The m flag lets ^ match at
    // that line instead of just at the start of the text. The list of contexts has to end right
    // above it.
    await writeFile(
      cluster.kubeconfig,
      (await readFile(cluster.kubeconfig, "utf8")).replace(
        /^current-context/m,
        "  - { name: second, context: { cluster: stand-in, user: stand-in } }\ncurrent-context",
      ),
    );
    const { page, close } = await openApplication({
      kubeconfig: cluster.kubeconfig,
      environment: {
        OSTREL_ANALYTICS_ADDRESS: service.address,
        OSTREL_ANALYTICS_WRITE_KEY: "some-key",
      },
    });

    for (const name of ["stand-in", "second"]) {
      await page.getByRole("treeitem", { name, exact: true }).click();
    }

    // Both connections must have been reported before quitting, or there might be fewer than two
    // to report as ended.
    await expect
      .poll(() => getEvents(service.requests).filter((event) => event === "cluster connected"))
      .toHaveLength(2);
    const quitAt = Date.now();
    await close();

    // Also bounds the case without an answer: waiting for the service may not hold up quitting for
    // 6 seconds.
    expect(Date.now() - quitAt).toBeLessThan(6_000);
    expect(
      getEvents(service.requests).filter((event) => event === "cluster disconnected"),
    ).toHaveLength(count);
  },
);

/**
 * Runs the calls that were queued before the script loaded, then replaces the function so that
 * later calls run at once. A call becomes a div with the command and its arguments as JSON:
 * showForm with "a" reads showForm ["a"]. Divs of other commands are hidden.
 */
const surveyScript = `
  const run = ([command, ...args]) => {
    const box = document.createElement("div");
    box.textContent = command + " " + JSON.stringify(args);
    box.hidden = command !== "showForm";
    document.body.append(box);
  };
  _refinerQueue.forEach(run);
  _refiner = (...call) => run(call);
`;

it("asks who adds his first cluster how that goes, in a frame that reaches nothing of ours", async () => {
  const service = await startWebService(() => ({ type: "text/javascript", body: surveyScript }));
  onTestFinished(service.stop);
  const { page, close } = await openApplication({
    environment: {
      OSTREL_SURVEY_PROJECT_ID: "some-project",
      OSTREL_SURVEY_SCRIPT_ADDRESS: `${service.address}/survey.js`,
    },
  });
  onTestFinished(close);
  // A locator looks for its element when it is used, so it can be made before the frame exists.
  const survey = page.frameLocator("iframe").getByText("showForm");

  await page.getByRole("tab", { name: "Welcome" }).waitFor();
  await page.keyboard.press("Control+,");
  await page.getByRole("button", { name: "Telemetry", exact: true }).click();
  const allowSurveys = page.getByRole("switch", { name: "Allow in-app surveys" });
  await allowSurveys.click();
  await page.getByRole("tab", { name: "Welcome" }).click();
  await page.getByRole("button", { name: "Paste a kubeconfig" }).click();
  await page.getByRole("button", { name: "Cancel" }).click();
  // While surveys are off, cancelling the dialog may not even lead to a request for the script.
  expect(service.requests).toEqual([]);

  await page.getByRole("tab", { name: "Preferences" }).click();
  await allowSurveys.click();
  await page.getByRole("tab", { name: "Welcome" }).click();
  await page.getByRole("button", { name: "Paste a kubeconfig" }).click();
  await expect.poll(() => survey.textContent()).toContain("4de2f320");

  // This runs inside the survey's frame, so the origin of the main page has to be passed in. A
  // fetch resolves even for an error status, hence the second one rejects unless the answer is ok.
  // The async wrapper turns an exception on reading the parent's title into a rejection, which
  // allSettled can report beside the others.
  const reached = await survey.evaluate(async (_box, origin) => {
    const answers = await Promise.allSettled([
      fetch(`${origin}/build/ostrel.js`),
      fetch("/build/ostrel.js").then(({ ok }) => ok || Promise.reject(new Error("not there"))),
      (async () => parent.document.title)(),
    ]);

    return answers.map(({ status }) => status);
  }, new URL(page.url()).origin);
  expect(reached).toEqual(["rejected", "rejected", "rejected"]);
});

it("never again asks of the first cluster once one was connected, also after a restart", async () => {
  const cluster = await startStandIn();
  onTestFinished(cluster.stop);
  const service = await startWebService(() => ({ type: "text/javascript", body: surveyScript }));
  onTestFinished(service.stop);
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));

  // The order of the two calls matters: the run with false connects nothing itself, so it depends
  // on what the run with true left in the shared home folder.
  const paste = async (isConnecting: boolean) => {
    const { page, close } = await openApplication({
      home,
      kubeconfig: cluster.kubeconfig,
      environment: {
        OSTREL_SURVEY_PROJECT_ID: "some-project",
        OSTREL_SURVEY_SCRIPT_ADDRESS: `${service.address}/survey.js`,
      },
    });

    if (isConnecting) {
      await page.getByRole("treeitem", { name: "stand-in", exact: true }).click();
      // The Nodes entry shows that the cluster is connected before the dialog is opened and
      // cancelled.
      await page.getByRole("treeitem", { name: "Nodes", exact: true }).waitFor();
      await page.getByRole("tab", { name: "Welcome" }).click();
    }

    await page.getByRole("button", { name: "Paste a kubeconfig" }).click();
    await page.getByRole("button", { name: "Cancel" }).click();
    await close();
  };

  await paste(true);
  await paste(false);
  expect(service.requests).toEqual([]);
});
