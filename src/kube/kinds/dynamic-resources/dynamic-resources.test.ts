/*
 * Pins down two derivations of resource claims: which device classes a spec asks for, and which
 * text describes the state of a claim.
 */
import { expect, it } from "vitest";
import { getRequestedDeviceClassNames, ResourceClaim } from "./resource-claim.ts";

const wanted = (deviceClassName: string) => ({ name: "some", deviceClassName });

it("names the classes of all devices that a claim may get", () => {
  // "gpu" comes from `exactly`, which hides "ignored"; the second request adds "fast" and a
  // repeated "gpu"; the third adds nothing.
  const requests = [
    { name: "gpu", exactly: wanted("gpu"), firstAvailable: [wanted("ignored")] },
    { name: "nic", firstAvailable: [wanted("fast"), wanted("gpu")] },
    { name: "nothing" },
  ];

  expect(getRequestedDeviceClassNames({ devices: { requests } })).toEqual(["gpu", "fast"]);
});

// The first case shows that a reservation without an allocation still counts as pending.
it.each([
  ["Pending", { reservedFor: [{}] }],
  ["Allocated", { allocation: {} }],
  ["Allocated (reserved: 2)", { allocation: {}, reservedFor: [{}, {}] }],
])("tells that a claim is %s", (state, status) => {
  expect(new ResourceClaim({ status }).getState()).toBe(state);
});
