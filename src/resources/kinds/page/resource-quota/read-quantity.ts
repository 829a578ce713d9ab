import { cpuUnitsToNumber, unitsToBytes } from "#core/utilities/texts/quantities.ts";

/** How much of a resource a quota tells of: cores, bytes or a number of objects. */
export const readQuantity = (resource: string, quantity: string): number | undefined =>
  /(^|\.)cpu$/.test(resource) ? cpuUnitsToNumber(quantity) : unitsToBytes(quantity);
