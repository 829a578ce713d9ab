import { implement } from "#core/shared-functions/contracts.ts";
import { listAwsRegionsInjectable } from "../contracts.ts";

const areas = ["af", "ap", "ca", "cn", "eu", "il", "me", "mx", "sa", "us", "us-gov"];
const sides = [
  "north",
  "northeast",
  "east",
  "southeast",
  "south",
  "southwest",
  "west",
  "northwest",
];
const numbers = [1, 2, 3, 4, 5, 6, 7, 8, 9];

/** The library of AWS tells whether it knows a region, but not which it knows. */
export const listAwsRegionsImplementation = implement(listAwsRegionsInjectable, () => async () => {
  const { partition } = await import("@aws-sdk/core/client");

  return areas
    .flatMap((area) => [...sides, "central"].map((side) => `${area}-${side}`))
    .flatMap((place) => numbers.map((number) => `${place}-${number}`))
    .flatMap((id) => {
      const { description, name }: { description?: string; name: string } = partition(id);

      return description ? [{ id, description, partition: name }] : [];
    });
});
