/** Why sending is blocked. */
export interface ComposerNotice {
  code:
    | 'no-workspace'
    | 'workspace-disabled'
    | 'model-outage'
    | 'model-not-allowed'
    | 'place-gone'
    | 'comment-place-gone'
  /** A notice about the model is ignored if the message mentions another one. */
  owner: 'workspace' | 'model' | 'text'
  modelName?: string
}
