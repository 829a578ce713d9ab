/*
 * Looks up the region of two portals: one whose host name holds the id of a region, and one that
 * no region knows.
 */
import { expect, it } from "vitest";
import { startWithAws } from "../aws.fixture.ts";
import { findSsoRegionInjectable } from "../contracts.ts";

it.each([
  ["https://ssoins-1234.portal.eu-north-1.app.aws", "eu-north-1"],
  ["https://no-such.awsapps.com/start", undefined],
])("the portal %j is in %j", async (startUrl, region) => {
  const { main } = await startWithAws({});

  expect(await main.inject(findSsoRegionInjectable)(startUrl)).toBe(region);
});
