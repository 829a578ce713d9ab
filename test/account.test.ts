/*
 * Runs the whole application against a platform started for each test, and checks signing in to
 * Ostrel ID and what depends on it: later starts, refusals, unreadable tokens, support chat, an
 * encrypting keyring and feedback. The hook before each test sets the platform and home that the
 * helpers read. All starts within one test share that home, so a later one finds the tokens that
 * an earlier one stored.
 */
import { mkdir, readdir, readFile, writeFile } from "node:fs/promises";
import { basename, dirname, join } from "node:path";
import { text } from "node:stream/consumers";
import { once } from "es-toolkit";
import type { Page } from "playwright-core";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import { hasProgram, startSession } from "#desktop/main/system/desktop-session.fixture.ts";
import { runProgram } from "#desktop/main/system/run-program.ts";
import { openApplication } from "./open-application.ts";
import { createHomeWithoutBrowser } from "./platform/home.ts";
import { startPlatform } from "./platform/start-platform.ts";

let platform: Awaited<ReturnType<typeof startPlatform>>;
let home: string;
let signIn: Awaited<ReturnType<typeof createHomeWithoutBrowser>>["signIn"];

beforeEach(async () => {
  platform = await startPlatform();
  // Vitest calls these in reverse order, so applications that a test opens are closed before the
  // platform they talk to stops.
  onTestFinished(platform.stop);
  ({ home, signIn } = await createHomeWithoutBrowser());
});

const tokenFile = "user-data/extension-store/vovuravarev-ostrel-extension/auth-token-store.json";

/**
 * The given variables are spread last and win over those of the platform.
 */
const open = async (environment = {}) => {
  const application = await openApplication({
    home,
    environment: { ...platform.environment, ...environment },
  });
  // A test may close the application itself to start it again. The call at the test's end then
  // gets the first call's promise instead of closing twice.
  const close = once(application.close);
  onTestFinished(close);

  return { ...application, close };
};

const getAvatar = (page: Page) => page.getByRole("button", { name: "Ostrel ID" });

/**
 * Skips what lies below a path with "Browser" in it. Latin1 maps each byte to one character, so
 * binary files can be searched for plain text too.
 */
const readAllFiles = async () => {
  const entries = await readdir(home, { recursive: true, withFileTypes: true });
  const files = entries.filter((entry) => entry.isFile() && !entry.parentPath.includes("Browser"));

  return Promise.all(
    files.map(async ({ parentPath, name }) => ({
      name,
      content: await readFile(join(parentPath, name), "latin1"),
    })),
  );
};

/**
 * Gives file names without their folders, which is why the tests compare with the basename of the
 * token file.
 */
const findFilesWith = async (secret: string) =>
  (await readAllFiles()).filter(({ content }) => content.includes(secret)).map(({ name }) => name);

it("signs the user in once for every window and start, and leaves nothing of that when they sign out", async () => {
  const first = await open();
  await signIn(first.page, "id-of-anna");
  await getAvatar(first.page).waitFor();
  const { refresh_token, access_token } = JSON.parse(await readFile(join(home, tokenFile), "utf8"));
  // The first application has to be gone before the second starts, which then can know the user
  // only from what was stored.
  await first.close();

  const { page } = await open();
  await getAvatar(page).waitFor();
  // Users hand their logs to support.
  expect(await findFilesWith(refresh_token)).toEqual([basename(tokenFile)]);
  expect(await findFilesWith(access_token)).toEqual([basename(tokenFile)]);
  await page.getByRole("tab", { name: "Welcome" }).click({ button: "right" });
  await page.getByRole("menuitem", { name: "Open in new window" }).click();
  // Gives undefined until the second window has its page, so it is polled first, and the cast
  // below holds only after that.
  const getOther = () =>
    page
      .context()
      .pages()
      .find((other) => other !== page);
  await expect.poll(getOther).toBeDefined();
  const other = getOther() as Page;
  await getAvatar(other).click();
  await other.getByText("Anna Berg").waitFor();
  await other.getByRole("menuitem", { name: "Sign out" }).click();
  await other.getByRole("dialog").getByRole("button", { name: "Sign out" }).click();

  // Signing out in one window must take the avatar away in both.
  for (const window of [page, other]) {
    await getAvatar(window).waitFor({ state: "detached" });
  }

  expect(await findFilesWith(refresh_token)).toEqual([]);
});

it("says why nobody was signed in, until they try again", async () => {
  const { page } = await open();
  const answer = await signIn(page, "");

  expect(answer.text).toContain("You have denied it");
  const reason = page.getByText("You are not signed in. You have denied it");
  await reason.waitFor();
  await page.getByRole("button", { name: "Sign in" }).click();
  await page.getByRole("button", { name: "Copy address" }).waitFor();
  await reason.waitFor({ state: "detached" });
});

it("asks once for another sign-in when the platform refuses to go on", async () => {
  platform.identity.lifetime = 8;
  const { page } = await open();
  await signIn(page, "id-of-anna");
  await getAvatar(page).waitFor();
  const refusal = { error: "invalid_grant", error_description: "revoked" };
  // The first answer is a server error, the second the OAuth error for a grant that is no longer
  // valid. Only the refusal has the text that ends a sign-in for good.
  platform.identity.failures.push({ status: 500, body: {} }, { status: 400, body: refusal });
  await page.getByText("Your sign-in to Ostrel ID has ended").waitFor();
  // Counted once the refusal shows, so the difference below covers just the second sign-in and
  // what it causes: at most four requests.
  const requests = platform.identity.tokenRequests;

  // Another user signs in this time, so the name in the menu proves that the new sign-in took the
  // place of the old one.
  await signIn(page, "id-of-ben", "Sign in again");
  await page.getByRole("button", { name: "Sign in again" }).waitFor({ state: "detached" });
  await getAvatar(page).click();
  await page.getByText("Ben Okafor").waitFor();
  // The code, and what follows from new tokens.
  expect(platform.identity.tokenRequests - requests).toBeLessThan(5);
});

it("lets the user begin anew when the tokens can't be read", async () => {
  // The application hasn't run in this home yet, so the folder is made first. The text written
  // there is no JSON.
  await mkdir(dirname(join(home, tokenFile)), { recursive: true });
  await writeFile(join(home, tokenFile), "encrypted with the key of another keyring");
  const { page } = await open();
  await page.getByRole("button", { name: "Sign in" }).click();

  await signIn(page, "id-of-anna", "Sign in anew");

  await getAvatar(page).waitFor();
});

it("lets support know the user without their tokens", async () => {
  const { page } = await open();
  await signIn(page, "id-of-anna");
  await getAvatar(page).waitFor();
  const support = page.getByRole("button", { name: "Support", exact: true });
  await support.click();

  const chat = page.frameLocator('iframe[src*="support-chat"]');
  await chat.getByText("You are known by chat-token-of-anna").waitFor();
  await chat.getByText("ostrel_id_anna").waitFor();
  await page.getByRole("button", { name: "Export Support Logs" }).waitFor();

  // The same button closes the panel. "hidden" is also met by an element that is gone, so it
  // doesn't matter whether the chat's frame is kept.
  await support.click();
  await chat.getByText("You are known by").waitFor({ state: "hidden" });
  await page.getByRole("button", { name: "Export Support Logs" }).waitFor({ state: "detached" });
});

it.skipIf(!["dbus-daemon", "dbus-send", "gnome-keyring-daemon", "secret-tool"].every(hasProgram))(
  "keeps the tokens encrypted, and finds them again once the keyring is unlocked",
  async () => {
    const session = await startSession();
    onTestFinished(session.stop);
    const { environment } = session;
    const unlock = () =>
      runProgram("gnome-keyring-daemon", ["--replace", "--unlock", "--components=secrets"], {
        environment,
        input: "password",
      });
    const { DBUS_SESSION_BUS_ADDRESS, XDG_RUNTIME_DIR } = environment;
    const withKeyring = { DBUS_SESSION_BUS_ADDRESS, XDG_RUNTIME_DIR };
    await unlock();
    const first = await open(withKeyring);
    await signIn(first.page, "id-of-anna");
    await getAvatar(first.page).waitFor();
    await first.close();
    // Plain tokens would show this key, as the first test parses it from the same file. Encrypted
    // bytes need not be valid UTF-8, hence latin1.
    expect(await readFile(join(home, tokenFile), "latin1")).not.toContain("access_token");

    const secrets = "/org/freedesktop/secrets";
    // The argument for Lock is an array with one object path,
    // /org/freedesktop/secrets/collection/login.
    const login = `array:objpath:${secrets}/collection/login`;
    await runProgram(
      "dbus-send",
      [
        "--print-reply",
        "--dest=org.freedesktop.secrets",
        secrets,
        "org.freedesktop.Secret.Service.Lock",
        login,
      ],
      { environment },
    );
    const { page } = await open(withKeyring);
    const button = page.getByRole("button", { name: "Sign in" });
    await button.waitFor();
    // Main finds the keyring locked meanwhile.
    await page.waitForTimeout(1_000);
    // Nobody signs in again after this: the click must lead to the stored tokens being read once
    // more, or no avatar appears.
    await unlock();
    await button.click();

    await getAvatar(page).waitFor();
  },
);

it("passes on to the makers what the user writes, where that is possible", async () => {
  const events: string[] = [];
  platform.handlers["/v1"] = async (request, response) => {
    events.push(await text(request));
    // Answers each request, so that the sender isn't left waiting.
    response.end("{}");
  };
  const { page } = await open({
    OSTREL_ANALYTICS_WRITE_KEY: "key",
    OSTREL_ANALYTICS_ADDRESS: platform.address,
  });
  const sendFeedback = page.getByRole("button", { name: "Send Feedback" });
  await sendFeedback.click();
  const send = page.getByRole("button", { name: "Send", exact: true });
  // Spaces and line breaks alone are no feedback. The next text has some around it too, and is
  // expected to arrive as "More of it!".
  await page.getByRole("textbox", { name: "Feedback" }).fill(" \n ");
  expect(await send.isDisabled()).toBe(true);
  await page.getByRole("textbox", { name: "Feedback" }).fill(" More of it! \n");
  await send.click();

  // Events may come in several requests, so their bodies are joined before the search.
  await expect.poll(() => events.join("")).toContain('"feedback":"More of it!"');
});
