/*
 * Runs the application with extensions that were installed before it starts, and checks that they
 * run in all windows, are replaced when their built file changes, and are held off when they do
 * harm. The code of each is made as text by `getCode`, written below a temporary home by
 * `getHomeWith`, and later overwritten there in place of a real build. Several tests start the
 * application twice in one home, as what it remembers between starts is part of what they check.
 */
import { mkdir, mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { connectAsUser } from "./connect-as-user.ts";
import { keepInstalledExtensions } from "./installed-extensions.ts";
import { openApplication } from "./open-application.ts";

// Each is written as it leaves the build of an extension: one CommonJS file.

const getCode = (name: string, parts: string) => `
const { createElement, useState, useEffect } = require("react");
const { getFeature } = require("@k8sostrel/feature-core");
const { getInjectable2 } = require("@k8sostrel/injectable");
const { statusBarItemInjectionToken } = require("@k8sostrel/status-bar-contracts");

const getItem = (Component) =>
  getInjectable2({
    id: "${name}-item",
    injectionToken: statusBarItemInjectionToken,
    instantiate: () => () => ({ Component, position: "right", orderNumber: 90 }),
  });
const asFeature = (...parts) =>
  getFeature({ id: "feature-of-${name}", register: (di) => di.register(...parts) });

${parts}`;

/**
 * The version appears both in the status bar and in the header of the sub-window, so one build can
 * be told from the next in either window. The button has no text until the counter is above 1, so
 * seeing "Clock 1 ticks" proves that state and effects of React work in extensions.
 */
const clock = (version: string) =>
  getCode(
    "clock",
    `
const { getSubWindowKind, getSubWindowKindInjectableBunch, getSubWindowHeaderBarItemInjectableBunch } =
  require("@k8sostrel/sub-window-contracts");
const { useInject } = require("@k8sostrel/use-inject");

const kind = getSubWindowKind()("clock");
const clockWindow = getSubWindowKindInjectableBunch({
  kind,
  Component: () => "It is late",
  configuration: { title: "Clock", defaultWidth: 400, defaultHeight: 300, minWidth: 200, minHeight: 100 },
});
const Clock = () => {
  const [ticks, setTicks] = useState(0);
  const open = useInject(clockWindow.openSubWindow);
  useEffect(() => {
    const ticking = window.setInterval(() => setTicks((before) => before + 1), 50);

    return () => clearInterval(ticking);
  }, []);

  return createElement(
    "button",
    { onClick: () => open({ id: "one", params: {} }) },
    ticks > 1 ? "Clock ${version} ticks" : "",
  );
};

exports.feature = asFeature(
  clockWindow,
  getSubWindowHeaderBarItemInjectableBunch({
    id: "clock-version", kind, side: "right", orderNumber: 10, Component: () => "Version ${version}",
  }),
  getItem(Clock),
);`,
  );

/** A home with extensions that are installed already. */
const getHomeWith = async (extensions: Readonly<Record<string, string>>) => {
  // Registered before any application is opened, the removal runs after they are closed, as Vitest
  // calls these callbacks in reverse order.
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
  const packageJsonPaths = await Promise.all(
    Object.entries(extensions).map(async ([name, code]) => {
      const packageJsonPath = join(home, name, "package.json");
      await mkdir(join(home, name, "dist"), { recursive: true });
      await writeFile(join(home, name, "dist", "index.js"), code);
      await writeFile(
        packageJsonPath,
        JSON.stringify({ name, version: "1.0.0", main: "dist/index.js" }),
      );

      return packageJsonPath;
    }),
  );
  await keepInstalledExtensions(home, packageJsonPaths);

  return home;
};

/**
 * Gives undefined as long as there is no second window, so callers have to poll before they use
 * it.
 */
const getOtherWindow = (page: Page) =>
  page
    .context()
    .pages()
    .find((other) => other !== page);

it("runs an extension in every window, and takes its new build at once", async () => {
  const home = await getHomeWith({ clock: clock("1") });
  const { page, close } = await openApplication({ home });
  onTestFinished(close);
  await page.getByText("Clock 1 ticks").click();
  await expect.poll(() => getOtherWindow(page)?.title()).toContain("Clock");
  const subWindow = getOtherWindow(page) as Page;
  await subWindow.getByText("Version 1").waitFor();
  await subWindow.getByText("It is late").waitFor();

  await writeFile(join(home, "clock", "dist", "index.js"), clock("2"));
  await page.getByText("Clock 2 ticks").waitFor();
  await subWindow.getByText("Version 2").waitFor();
  // Counting doesn't wait, so both new versions have to be seen before it. It shows that the old
  // build was replaced rather than joined by the new one.
  expect(await page.getByText("Clock 1").count()).toBe(0);
  expect(await subWindow.getByText("Version 1").count()).toBe(0);
});

it("says in a tab that its extension isn't running, as long as it isn't", async () => {
  const home = await getHomeWith({
    report: getCode(
      "report",
      `
const { mainViewTabHostKind } = require("@k8sostrel/main-view-contracts");
const { getTabKind, getTabKindInjectableBunch } = require("@k8sostrel/tab-contracts");
const { useInject } = require("@k8sostrel/use-inject");

const tab = getTabKindInjectableBunch({
  tabHostKind: mainViewTabHostKind,
  kind: getTabKind()("monthly"),
  Component: () => "All is well",
  Title: () => "Monthly",
});
const Open = () => {
  const open = useInject(tab.openTab);

  return createElement("button", { onClick: () => open({ tabId: "may" }) }, "Open report");
};

exports.feature = asFeature(tab, getItem(Open));`,
    ),
  });
  const first = await openApplication({ home });
  await first.page.getByText("Open report").click();
  await first.page.getByText("All is well").waitFor();
  // The tab is left open on purpose: the next start has to bring it back without a click on "Open
  // report".
  await first.close();

  const { page, close } = await openApplication({ home });
  onTestFinished(close);
  await page.getByText("All is well").waitFor();
  const turnOn = async (isOn: boolean) => {
    await page.getByRole("treeitem", { name: "report" }).hover();
    await page.getByRole("button", { name: "Actions of report" }).click();
    await page.getByRole("menuitem", { name: isOn ? "Turn on" : "Turn off" }).click();
  };
  await page.getByRole("treeitem", { name: "Extensions" }).click();
  await page.getByRole("treeitem", { name: "Installed" }).click();
  // The tab stays open while its extension is off. It has to say why it is empty, and draw its
  // content again once the extension is back.
  await turnOn(false);
  await page
    .getByText('This tab belongs to the extension "report", which isn\'t running.')
    .waitFor();
  await page.getByRole("tab", { name: "report" }).waitFor();
  await turnOn(true);
  await page.getByText("All is well").waitFor();
});

it("loads no longer what takes the window down, says which it was, and leaves the others", async () => {
  // Each fails in another way: `endless` never finishes loading, `clumsy` throws while drawing,
  // `restless` sets new state after each drawing and so never settles, `broken` throws when its
  // item is instantiated, and `sloppy` throws from a timer, after loading and outside of drawing.
  // `clock` has no fault and has to survive them all.
  const home = await getHomeWith({
    clock: clock("1"),
    endless: getCode("endless", "while (true);"),
    clumsy: getCode(
      "clumsy",
      `exports.feature = asFeature(getItem(() => { throw new Error("no pencil"); }));`,
    ),
    restless: getCode(
      "restless",
      `exports.feature = asFeature(getItem(() => {
        const [runs, setRuns] = useState(0);
        useEffect(() => setRuns(runs + 1));

        return "Restless";
      }));`,
    ),
    broken: getCode(
      "broken",
      `exports.feature = asFeature(
        getInjectable2({
          id: "broken",
          injectionToken: statusBarItemInjectionToken,
          instantiate: () => { throw new Error("no parts"); },
        }),
      );`,
    ),
    sloppy: getCode(
      "sloppy",
      `setTimeout(() => { throw new Error("oops"); }, 500); exports.feature = asFeature(getItem(() => "Sloppy"));`,
    ),
  });
  const first = await openApplication({ home });
  // The question comes in a window of its own, since the hanging one can't draw anything.
  const question = await first.page.context().waitForEvent("page", { timeout: 60_000 });
  // Begun before the question is answered. Listening only afterwards could miss both events.
  const reload = Promise.all([first.page.waitForEvent("crash"), question.waitForEvent("close")]);
  // The first answer, which has the focus, is to wait. The second is to reload.
  await question.waitForFunction(() => document.activeElement !== document.body);
  // Whoever types elsewhere as it opens answers nothing.
  await question.waitForTimeout(800);
  await question.keyboard.press("Tab");
  // The window may be gone before the key is up again. What the answer does is awaited below.
  await question.keyboard.press("Enter").catch(() => {});
  await reload;
  // The page that `first` holds has crashed, so the test connects again to the application that is
  // still running.
  const page = await connectAsUser(join(home, "user-data"));
  await page.getByText("Show all").click();
  await page.getByText('The extension "endless" made the window crash or hang').waitFor();
  await page.getByText('The extension "clumsy" failed to draw').waitFor();
  await page.getByText('The extension "restless" failed to draw').waitFor();
  await page.getByText('The extension "broken" failed to draw').waitFor();
  // Unlike the others, `sloppy` is only reported: its item is still expected in the status bar
  // below.
  await page.getByText('An error in the extension "sloppy" was not caught.').waitFor();
  await page.getByText("Clock 1 ticks").waitFor();
  await page.getByText("Sloppy", { exact: true }).waitFor();
  await first.close();

  const manifest = join(home, "clock", "package.json");
  // No longer JSON, as after a merge with conflicts. The application has to start nevertheless,
  // and take the extension up again when the file is repaired at the end.
  await writeFile(manifest, "<<<<<<< HEAD");
  const build = (name: string, text: string) =>
    writeFile(
      join(home, name, "dist", "index.js"),
      getCode(name, `exports.feature = asFeature(getItem(() => "${text}"));`),
    );
  // Written between the two starts, so nobody watches the file as it changes. The next start has
  // to notice by itself that this is not the build that failed.
  await build("restless", "Built meanwhile");
  const second = await openApplication({ home });
  onTestFinished(second.close);
  await second.page.getByText('the extension "sloppy"').waitFor();
  // The message about `sloppy` is awaited first, as counting doesn't wait. This also has to come
  // before the new build of `clumsy`, whose text "Clumsy no more" would match.
  expect(await second.page.getByText(/endless|clumsy|restless|broken/i).count()).toBe(0);

  await second.page.getByText("Built meanwhile").waitFor();
  // This one is built while the application runs, and has to be taken up without another start.
  await build("clumsy", "Clumsy no more");
  await second.page.getByText("Clumsy no more").waitFor();

  await writeFile(
    manifest,
    JSON.stringify({ name: "clock", version: "2.0.0", main: "dist/index.js" }),
  );
  // Only the manifest says 2.0.0. The built file is still that of `clock("1")`, hence the old
  // text.
  await second.page.getByText("Clock 1 ticks").waitFor();
});
