/** A type that is every type of a union at once: for `A | B` it is `A & B`. */
export type Intersection<Union> = (
  Union extends unknown
    ? (member: Union) => void
    : never
) extends (member: infer Member) => void
  ? Member
  : never;
