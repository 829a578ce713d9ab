/*
 * Asks for the scan of one private image through a fetch that knows a single tag address and a
 * single login, and checks what becomes of the answer. A request without the login gets a 404, so
 * each case also passes through the second try with the pull secret. The table tells undefined
 * findings, where nothing was scanned, from an empty list, where a scan found nothing. An answer
 * that is no array has to reject.
 */
import { expect, it } from "vitest";
import { getScanResultOfBrisca } from "./brisca.ts";
import { getPullSecret, getTestParser } from "./registries.fixture.ts";

const time = "2027-01-01T00:00:00Z";

const scan = (answer: unknown) =>
  getScanResultOfBrisca(
    "https://reg.corp",
    {
      imageReference: "reg.corp/team/app:1",
      clusterId: "some-cluster",
      pullCredentials: getPullSecret("reg.corp"),
    },
    {
      parseImageName: getTestParser(),
      logError: () => {},
      logWarning: () => {},
      fetch: async (address, { headers } = {}) =>
        address === "https://reg.corp/api/v0/repositories/team/app/tags/1" &&
        new Headers(headers).get("authorization") === `Basic ${btoa("me:p:ss")}`
          ? new Response(JSON.stringify(answer))
          : new Response("", { status: 404 }),
    },
  );

it.each([
  ["not scanned", [{ vuln_summary: { last_scan_status: 0 } }], undefined],
  ["clean", [{ vuln_summary: { last_scan_status: 1, check_completed_at: time } }], []],
  [
    "vulnerable",
    [
      {
        components: [{ name: "openssl", version: "3", cves: ["CVE-1", "CVE-2"] }, { name: "bash" }],
      },
    ],
    ["CVE-1", "CVE-2"],
  ],
])("tells that a private image is %s", async (_, answer, found) => {
  const { vulnerabilities, imageMatch } = await scan(answer);

  expect(vulnerabilities?.map(({ vulnerabilityID }) => vulnerabilityID)).toEqual(found);
  expect(imageMatch).toBe("tag");
});

it("fails where the registry gives no answer", async () => {
  await expect(scan({ error: "busy" })).rejects.toThrow("Error response from Brisca");
});
