/** How fast the guides go before a tool acts. */
export const paces = [
  { times: 1, label: "1×", tooltip: "Time to follow each step" },
  { times: 2, label: "2×", tooltip: "Twice as fast" },
  { times: 4, label: "4×", tooltip: "Four times as fast" },
] as const;
