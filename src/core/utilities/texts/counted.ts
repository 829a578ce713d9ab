/** "1 cluster", "3 clusters" */
export const toCounted = (count: number, singular: string): string =>
  `${count} ${singular}${count === 1 ? "" : "s"}`;
