import { expect, it } from "vitest";
import { getNameBasedUuid } from "./name-based-uuid.ts";

it("gives the UUIDs that everybody gives", () => {
  // The example of RFC 9562: the name in the namespace of domain names.
  expect(getNameBasedUuid("www.example.com", "6ba7b810-9dad-11d1-80b4-00c04fd430c8")).toBe(
    "2ed6657d-e927-568b-95e1-2665a8aea6a2",
  );
});
