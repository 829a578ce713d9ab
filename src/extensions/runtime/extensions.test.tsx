/*
 * Runs small extensions, written as texts, in a stubbed application and checks what the runtime
 * makes of them. The tests cover the messages for extensions that can't run, the end of what an
 * extension has started, whose an error is, and what happens when one blanks the window. Most go
 * through `install` of the fixture and then look at its result, at the page or at the stub's
 * mocks. `listen` and `busyCode` belong together: the code reports into an array that `listen`
 * puts on `window`.
 */
import { expect, it } from "vitest";
import { requestRestartOfAppInSafeModeInjectionToken } from "#core/desktop-operations/contracts.ts";
import { reloadWindowInjectionToken } from "#core/desktop-operations/page/contracts.ts";
import { windowContentFailedInjectionToken } from "#core/failures/contracts.ts";
import { listShownNotificationsInjectionToken } from "#core/notifications/contracts.ts";
import { isSafeModeInjectionToken } from "#core/platform/contracts.ts";
import {
  extensionOfErrorInjectionToken,
  showErrorOfExtensionInjectionToken,
  uninstallExtensionInjectionToken,
} from "./contracts.ts";
import { startWindowForExtensions } from "./extensions.fixture.ts";
import { activityJournalInjectable } from "./page/activity-journal.ts";

/**
 * Must match the path that `install` builds when no name and no folder are given.
 */
const packageJsonPath = "/extensions/tried/package.json";

/**
 * `register` is pasted into the body of the feature's function, so it can use `di`, and it runs
 * only at registration. What stands outside runs as soon as the module is loaded.
 */
const getFeatureCode = (register = "") => `
  const { getFeature } = require("@k8sostrel/feature-core");
  exports.feature = getFeature({ id: "tried", register: (di) => { ${register} } });`;

// Each row has a title, the code, changes to the manifest and the expected message, where
// undefined means that the extension runs. The second row matters because semver by itself keeps
// 2.1.0-beta.1 out of `^2.0.0`.
it.each<[string, string, object, string | undefined]>([
  ["exports a feature", getFeatureCode(), {}, undefined],
  [
    "gets a build from before the next release",
    getFeatureCode(`require("@k8sostrel/injectable")`),
    { dependencies: { "@k8sostrel/injectable": "^2.0.0" } },
    undefined,
  ],
  [
    "wants other versions than there are",
    `require("react")`,
    {
      dependencies: { react: "^18.0.0" },
      peerDependencies: { "@k8sostrel/feature-core": "^6.0.0" },
    },
    `Declared range for "react" (^18.0.0) is not compatible with Ostrel's 19.2.0. Declare "^19.2.0" instead. Ostrel refuses these declared ranges too: "@k8sostrel/feature-core" (^6.0.0) needs "^7.4.0"`,
  ],
  [
    "imports a module of Node.js",
    `require("fs")`,
    {},
    'Ostrel offers extensions no module of Node.js, and "fs" is one: what an extension does, it does through what Ostrel offers.',
  ],
  [
    "reloads the page as it starts",
    "window.location.reload()",
    {},
    "Ostrel lets no extension reload its window, or lead it elsewhere.",
  ],
  [
    "closes the window as it starts",
    "window.close()",
    {},
    "Ostrel lets no extension close its window.",
  ],
  ["imports what is not there", `require("./parts")`, {}, 'Cannot find module "./parts"'],
  ["exports nothing", "", {}, 'the entrypoint "index.js" exports nothing'],
  ["fails to register", getFeatureCode(`throw new Error("no");`), {}, "no"],
])("says why an extension does not run that %s", async (_what, code, manifest, message) => {
  // A new application for each row, so no extension is left over from the one before.
  const { install } = await startWindowForExtensions();
  const installed = await install(code, manifest);

  expect(installed.isOk ? undefined : installed.error.message).toBe(message);
});

it("says which extension of the same name stands in the way of another", async () => {
  const { install } = await startWindowForExtensions();
  // Both copies register an injectable with the id `part`. The message is still to speak of the
  // extension's name, not of that id.
  const code = getFeatureCode(`
    const { getInjectable2 } = require("@k8sostrel/injectable");
    di.register(getInjectable2({ id: "part", instantiate: () => () => 1 }));`);
  const manifest = { dependencies: { "@k8sostrel/injectable": "*" } };

  expect(await install(code, manifest)).toMatchObject({ isOk: true });
  // Has the same name but another folder, and so another path: a second extension and not a new
  // build of the first.
  expect(await install(code, manifest, "copy")).toMatchObject({
    error: {
      message: `"tried" runs already, from "${packageJsonPath}". Only one extension of a name can run.`,
    },
  });
});

/** Gives what the extension has done since it was last asked. */
const listen = () => {
  const heard: string[] = [];
  // Makes the array a global, which the extensions reach as plain `heard`.
  Object.assign(window, { heard });

  return async () => {
    // Empties the array in place. A new one would be unknown to the extensions, which push into
    // the one on `window`.
    heard.splice(0);
    // Wakes the listeners and the observer, while timers and frames come by themselves. These
    // events don't bubble, so the one on `document` isn't heard on `window` and each listener has
    // to be proven by its own.
    document.dispatchEvent(new Event("tried"));
    window.dispatchEvent(new Event("tried"));
    document.body.dataset.tried = String(Math.random());
    // Long enough for timers of a millisecond and for some frames.
    await new Promise((resolve) => setTimeout(resolve, 50));

    // How often a timer fires varies, so only who was heard counts, in a fixed order.
    return [...new Set(heard)].sort();
  };
};

/**
 * Starts six things that go on by themselves, and reaches the globals in different ways: by bare
 * name, through `window` and through `globalThis`. The version in each text tells one build from
 * the next.
 */
const busyCode = (version: string) => `
  const say = (text) => () => heard.push(text + " ${version}");
  setInterval(say("bare"), 1);
  window.setInterval(say("of window"), 1);
  const draw = () => { say("frame")(); globalThis.requestAnimationFrame(draw); };
  draw();
  document.addEventListener("tried", say("document"));
  addEventListener("tried", say("window"));
  new MutationObserver(say("observer")).observe(document.body, { attributes: true });
  ${getFeatureCode()}`;

it("ends all that an extension has started when a new build takes its place, and when it leaves", async () => {
  const { di, install } = await startWindowForExtensions();
  const hear = listen();
  // Sorted, as `listen` gives its texts sorted.
  const sources = ["bare", "document", "frame", "observer", "of window", "window"];
  await install(busyCode("1"));
  expect(await hear()).toEqual(sources.map((source) => `${source} 1`));

  await install(busyCode("2"));
  // The whole list is compared, so a single `bare 1` left over from the first build would fail
  // this.
  expect(await hear()).toEqual(sources.map((source) => `${source} 2`));

  // Returns nothing to wait for, so the next line asks until all is silent.
  di.inject(uninstallExtensionInjectionToken)({ packageJsonPath }, "tried");
  await expect.poll(hear).toEqual([]);
});

it("leaves nothing of an extension that fails as it is registered", async () => {
  const { install } = await startWindowForExtensions();
  const hear = listen();
  // The timers and listeners start while the module is loaded, before `register` throws. They run
  // already when the installation fails and have to be ended then.
  await install(busyCode("1").replace("(di) => {", "(di) => { throw new Error();"));

  expect(await hear()).toEqual([]);
});

/**
 * `fail` is defined nowhere, so calling it throws a ReferenceError inside the extension's code.
 * The timer makes that happen outside the installation, where no caller could catch it.
 */
const throwInTimer = `${getFeatureCode()}
  setTimeout(() => { try { fail(); } catch (error) { window.thrown = error; throw error; } });`;

it("knows whose an error is until the extension has left", async () => {
  const { di, install } = await startWindowForExtensions();
  // Listens before the installation, since the timer may fire before `install` has ended.
  const uncaught = new Promise<unknown>((resolve) =>
    addEventListener(
      "error",
      (event) => {
        // These two keep the expected error from being reported as uncaught and from reaching
        // listeners added later.
        event.preventDefault();
        event.stopImmediatePropagation();
        resolve(event.error);
      },
      { once: true, capture: true },
    ),
  );
  await install(throwInTimer);
  const error = await uncaught;
  const getOwner = di.inject(extensionOfErrorInjectionToken);
  expect(getOwner(error)).toEqual({ packageJsonPath, name: "tried" });
  // An error made by the test itself belongs to no extension.
  expect(getOwner(new Error("of somebody else"))).toBeUndefined();

  di.inject(uninstallExtensionInjectionToken)({ packageJsonPath }, "tried");
  // Once the extension has left, even an error that was known as its own has no owner.
  await expect.poll(() => getOwner(error)).toBeUndefined();
});

it("takes away what it told of an extension once that runs, and leaves what it told of others", async () => {
  const { di, install } = await startWindowForExtensions();
  const showError = di.inject(showErrorOfExtensionInjectionToken);
  const getShown = () =>
    di
      .inject(listShownNotificationsInjectionToken)()
      .map(({ message }) => message);
  // The same extension is named once by its name and once by its path, and both must be cleared.
  showError("tried", "by name", { id: "name" });
  showError(packageJsonPath, "by path", { id: "path" });
  showError("tried", "replaced", { id: "shared" });
  // Takes over the id `shared`, so this message replaces the one before and now belongs to
  // `other`.
  showError("other", "of another", { id: "shared" });

  // A failed installation clears nothing.
  await install("fail();");
  expect(getShown()).toEqual(["by name", "by path", "of another"]);

  await install(getFeatureCode());
  // Both messages about `tried` are gone. The one with the id `shared` stays, though `tried` had
  // used that id first.
  expect(getShown()).toEqual(["of another"]);
});

it.each([
  ["reloads a window without the extension that blanked it", false],
  ["starts safe mode where the next page would not know which one to leave out", true],
])("%s", async (_what, isFull) => {
  const { di, install, disk } = await startWindowForExtensions();
  // The stub has put mocks in the place of these two, so nothing is really reloaded or restarted
  // and the calls can be counted.
  const reload = di.getOverrideOf(reloadWindowInjectionToken);
  const restart = di.getOverrideOf(requestRestartOfAppInSafeModeInjectionToken);
  // The error is caught and kept on `window`. It comes from the extension's code, which lets the
  // runtime find its owner, but it disturbs nothing yet.
  await install(
    `${getFeatureCode()} window.blanked = (() => { try { fail(); } catch (error) { return error; } })();`,
  );
  // Set only after the installation, so that just the handling of the failure meets a full disk.
  disk.isFull = isFull;

  // Plays the part of a page whose content has failed, by telling everyone who listens for that.
  for (const tell of di.injectMany(windowContentFailedInjectionToken)) {
    tell((window as unknown as { readonly blanked: unknown }).blanked);
  }

  // Just one of the two may happen: a reload when the journal could be written, safe mode when it
  // could not.
  expect(reload).toHaveBeenCalledTimes(isFull ? 0 : 1);
  expect(restart).toHaveBeenCalledTimes(isFull ? 1 : 0);
});

it("installs nothing in safe mode", async () => {
  const { di, install } = await startWindowForExtensions();
  // Set before the installation, though the window has already started.
  di.override(isSafeModeInjectionToken, () => true);
  const hear = listen();
  // This code would be heard at once if any of it ran, so silence shows that it wasn't even
  // loaded.
  const installed = await install(busyCode("1"));

  expect(installed.isOk).toBe(false);
  expect(await hear()).toEqual([]);
});

it("reloads a window without the extension that put itself in the place of all that it showed", async () => {
  // Stands for the element that holds all that the window shows. It has to be in the page before
  // the extension looks for it.
  const content = document.createElement("div");
  content.id = "app";
  document.body.append(content);
  const { di, install } = await startWindowForExtensions();
  const reload = di.getOverrideOf(reloadWindowInjectionToken);
  // The removal happens while the module is loaded and throws nothing, so the runtime has to
  // notice the missing content without an error to go by.
  await install(`document.querySelector("#app").remove(); ${getFeatureCode()}`);

  expect(reload).toHaveBeenCalledOnce();
  // The journal names the extension by its path, which tells the reloaded page which one to leave
  // out.
  expect(di.inject(activityJournalInjectable).now().blankedBy).toBe(packageJsonPath);
});
