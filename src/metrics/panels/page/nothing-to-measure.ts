/** A failure that comes before any source of metrics is asked, so that no other source would help. */
export class NothingToMeasure extends Error {}
