import { execFile } from "node:child_process";
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import { expect, it, onTestFinished } from "vitest";
import { parse } from "yaml";
import { startStandIn } from "../cluster/stand-in/start-stand-in.ts";
import { openApplication } from "../open-application.ts";
import { startStandInAws } from "./stand-in-aws.ts";

/**
 * Covers the ways to get credentials: "default" and "work" hold keys, "ops" and "secure" assume a
 * role with the keys of "work", and "company" signs in through SSO. Of the two roles, only
 * "secure" needs an MFA code.
 */
const config = `[default]
aws_access_key_id = AKIADEFAULT
aws_secret_access_key = some-secret

[profile work]
aws_access_key_id = AKIAWORK
aws_secret_access_key = some-secret

[profile ops]
source_profile = work
role_arn = arn:aws:iam::444455556666:role/ops

[profile secure]
source_profile = work
role_arn = arn:aws:iam::444455556666:role/secure
mfa_serial = arn:aws:iam::111122223333:mfa/anna

[profile company]
sso_start_url = https://company.awsapps.com/start
sso_region = eu-north-1
sso_account_id = 111122223333
sso_role_name = Admin
`;

/** The application of a user who has this file, in a world that has one cluster. */
const open = async (text?: string) => {
  // AWS starts first because the cluster needs its identify function. The address and certificate
  // of the cluster are known only after its own start, so they are put into the world afterwards,
  // and before the application can ask for them.
  const aws = await startStandInAws();
  onTestFinished(aws.stop);
  const cluster = await startStandIn({ identify: aws.identify });
  onTestFinished(cluster.stop);
  const [{ cluster: place }] = parse(await readFile(cluster.kubeconfig, "utf8")).clusters;
  aws.world.clusterEndpoint = place.server;
  aws.world.certificateAuthority = place["certificate-authority-data"];

  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));

  // Without a text there is no .aws folder at all, as for a user who has never set up a profile.
  if (text) {
    await mkdir(join(home, ".aws"));
    await writeFile(join(home, ".aws/config"), text);
  }

  const application = await openApplication({
    home,
    environment: { AWS_ENDPOINT_URL: aws.endpoint },
  });
  onTestFinished(application.close);
  const { page } = application;

  return {
    home,
    page,
    world: aws.world,
    requests: aws.requests,
    // Locators look up their element at each use, so they can be made before the rows exist.
    row: (name: string) => page.getByRole("treeitem", { name, exact: true }),
    clusterRow: page.getByRole("treeitem", { name: "blue (eu-north-1)" }),
    press: (name: string) => page.getByRole("button", { name, exact: true }).click(),
  };
};

it("opens a cluster by the role of an AWS profile, for kubectl too", async () => {
  const { home, page, row, clusterRow } = await open(config);

  await row("ops").click();
  await clusterRow.click();
  await row("Nodes").click();
  await page.getByRole("tab", { name: "Nodes" }).waitFor();

  const folder = join(home, "user-data/cloud-kubeconfigs");
  const [kubeconfig = ""] = await readdir(folder);
  // Runs kubectl outside the application with nothing but the kubeconfig found in the user data,
  // so that file has to be enough to authenticate.
  const { stdout } = await promisify(execFile)("resources/x64/kubectl", [
    `--kubeconfig=${join(folder, kubeconfig)}`,
    ...["auth", "whoami", "--output=jsonpath={.status.userInfo.username}"],
  ]);
  // AWS starts the ids of temporary keys with ASIA and those of lasting ones with AKIA, so this is
  // not the stored key of "work".
  expect(stdout).toBe("ASIA1");
});

it("lets users rename any profile but the one that programs look for", async () => {
  const { page, row } = await open(config);
  const field = page.getByRole("textbox", { name: "New name" });

  // The number is how many name fields F2 should open: none for "default", one for "work".
  for (const [name, fields] of [
    ["default", 0],
    ["work", 1],
  ] as const) {
    await row(name).click();
    await page.keyboard.press("F2");
    // A count of zero is true at once, so a field that opens by mistake gets a moment to appear
    // first.
    await page.waitForTimeout(100);
    await expect.poll(() => field.count()).toBe(fields);
  }
});

it("helps the user with what keeps a profile from listing its clusters", async () => {
  const { page, world, row, clusterRow, press } = await open(config);

  await row("secure").click();
  await press("Code needed");
  const code = page.getByRole("textbox", { name: "MFA code" });
  // The field keeps digits only, and six at most: the typed text has the digits 0000007, of which
  // 000000 remains.
  await code.pressSequentially("000 0x007");
  expect(await code.inputValue()).toBe("000000");
  await press("Submit");
  // The first code is refused, and the same field then takes another one.
  await page.getByRole("alert").waitFor();
  await code.fill("123456");
  await code.press("Enter");
  await clusterRow.waitFor();
  // The cluster has the same name under each profile. This row has to be folded again, or the last
  // wait would be met by its cluster before "company" has listed anything.
  await row("secure").click();

  await row("company").click();
  await press("Sign in");
  await page.getByText("ABCD-EFGH", { exact: true }).waitFor();
  // The user confirms in a browser, which is played by this flag. It is set only after the code is
  // shown, so the application has to notice the change while it waits.
  world.isSignInConfirmed = true;
  await clusterRow.waitFor();
});

it("adds the first profile of a user and a role for it, and renames and removes them", async () => {
  const { home, page, row, clusterRow, press } = await open();
  // Finds what stands between the brackets of each section header, without the brackets. A file
  // with no section gives null rather than an empty list, which the last assertion relies on.
  const readNames = async () =>
    (await readFile(join(home, ".aws/credentials"), "utf8")).match(/(?<=\[).*(?=\])/g);

  await row("Add profile").click();
  await page.getByText("Access Key Sign-in (IAM User)").click();
  await press("Next");
  await page.getByPlaceholder("AWS Access Key ID *").fill("AKIANEW");
  await page.getByPlaceholder("AWS Secret Access Key *").fill("new-secret");
  await press("Next");
  await row("anna-111122223333").waitFor();
  expect(await readNames()).toEqual(["anna-111122223333"]);

  await clusterRow.waitFor();
  // No row is clicked before F2, so the new profile must already be the selected one. The typed
  // name replaces the old one as a whole.
  await page.keyboard.press("F2");
  await page.keyboard.type("anna");
  await page.keyboard.press("Enter");
  await row("anna").waitFor();
  expect(await readNames()).toEqual(["anna"]);

  await row("EKS").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Add profile" }).click();
  await page.getByText("Connect via IAM Role").click();
  await press("Next");
  await page.getByLabel("Source profile").click();
  await page.getByRole("option", { name: "anna" }).click();
  await page.getByPlaceholder("Role ARN *").fill("arn:aws:iam::444455556666:role/ops");
  await page.getByPlaceholder("MFA device ARN (optional)").focus();
  await page.keyboard.type("arn:aws:iam::111122223333:mfa/anna");
  await page.getByPlaceholder("MFA code").fill("123456");
  await page.keyboard.press("Enter");
  await row("assume-role-for-anna").waitFor();

  // The profile of the role goes first, since it names the other as its source.
  for (const name of ["assume-role-for-anna", "anna"]) {
    await row(name).click({ button: "right" });
    await page.getByRole("menuitem", { name: "Remove" }).click();
    await press("Remove");
    await row(name).waitFor({ state: "detached" });
  }

  // With the last profile gone, the tree offers to add one again, and the credentials file remains
  // without sections.
  await row("Add profile").waitFor();
  expect(await readNames()).toBeNull();
});

it("adds a profile for one of a user's many accounts, and asks for the roles of that one alone", async () => {
  const { page, world, requests, row, clusterRow, press } = await open();
  // The account numbers count up from 111122223333, so "Account 42" is 111122223375.
  world.accounts = Array.from({ length: 250 }, (_, index) => `Account ${index}`);

  await row("Add profile").click();
  await press("Next");
  await page
    .getByPlaceholder("Enter your AWS SSO Start URL")
    .fill("https://company.eu-north-1.example/start");
  await press("Next");
  await page.getByText("ABCD-EFGH", { exact: true }).waitFor();
  world.isSignInConfirmed = true;
  await page.getByRole("combobox", { name: "Account" }).fill("Account 42");
  await page.getByRole("option", { name: "Account 42 (111122223375)" }).click();
  await page.getByRole("combobox", { name: "Role" }).click();
  await page.getByRole("option", { name: "Reader" }).click();
  await press("Next");

  await row("Reader-111122223375").waitFor();
  await clusterRow.waitFor();
  // Asking for the roles of each account would make 250 such requests, but only the chosen account
  // may cause one.
  expect(requests.filter((request) => request.endsWith("/assignment/roles"))).toHaveLength(1);
});
