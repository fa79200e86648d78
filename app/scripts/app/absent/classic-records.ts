/** The classic mode isn't offered: no record comes from it. */
export const createClassicRecordSubmission =
  (_: object): ((record: object) => boolean) =>
  () =>
    false;
