/** The attributes by which tests find an element: `data-scale-slider-test`. */
export const pickTestAttributes = (props: object): Readonly<Record<string, unknown>> =>
  Object.fromEntries(Object.entries(props).filter(([name]) => /^data-.*-test$/.test(name)));
