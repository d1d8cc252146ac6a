/** Why nothing can be sent as things stand. */
export interface ComposerNotice {
  code: 'no-workspace' | 'workspace-disabled' | 'model-outage' | 'model-not-allowed'
  /** A notice about the model gives way when the message mentions another one. */
  owner: 'workspace' | 'model'
  modelName?: string
}
