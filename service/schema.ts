/** Beside the tables of the sign-in. Times are ISO 8601 text, lists and records JSON text, and ids random. */
export const SCHEMA = `
CREATE TABLE IF NOT EXISTS settings (uid TEXT NOT NULL, name TEXT NOT NULL, value TEXT NOT NULL, PRIMARY KEY (uid, name));

CREATE TABLE IF NOT EXISTS workspaces (
  id TEXT PRIMARY KEY, name TEXT NOT NULL, ownerId TEXT NOT NULL, enabled INTEGER NOT NULL DEFAULT 1,
  creditUsage TEXT NOT NULL, whiteList TEXT NOT NULL DEFAULT '[]', createdAt TEXT NOT NULL, updatedAt TEXT NOT NULL
);
CREATE TABLE IF NOT EXISTS members (
  id TEXT PRIMARY KEY, workspaceId TEXT NOT NULL REFERENCES workspaces ON DELETE CASCADE,
  userId TEXT NOT NULL, role TEXT NOT NULL, joinedAt TEXT NOT NULL, UNIQUE (workspaceId, userId)
);
CREATE INDEX IF NOT EXISTS members_by_user ON members (userId);
CREATE TABLE IF NOT EXISTS invitations (
  id TEXT PRIMARY KEY, token TEXT NOT NULL UNIQUE, status TEXT NOT NULL,
  workspaceId TEXT NOT NULL REFERENCES workspaces ON DELETE CASCADE, inviterId TEXT NOT NULL,
  toEmail TEXT NOT NULL, description TEXT NOT NULL, createdAt TEXT NOT NULL
);
CREATE TABLE IF NOT EXISTS folders (
  id TEXT PRIMARY KEY, workspaceId TEXT NOT NULL REFERENCES workspaces ON DELETE CASCADE,
  name TEXT NOT NULL, iconName TEXT NOT NULL, iconColor TEXT NOT NULL, createdAt TEXT NOT NULL, updatedAt TEXT NOT NULL
);

-- A laboratory conversation has no workspace: its parent is the laboratory of its owner.
CREATE TABLE IF NOT EXISTS conversations (
  id TEXT PRIMARY KEY, title TEXT NOT NULL, workspaceId TEXT REFERENCES workspaces ON DELETE CASCADE,
  parentId TEXT NOT NULL, ownerId TEXT NOT NULL, status TEXT NOT NULL DEFAULT 'IDLE',
  isPinned INTEGER NOT NULL DEFAULT 0, pinnedAt TEXT, createdAt TEXT NOT NULL, updatedAt TEXT NOT NULL,
  lastMessage TEXT, history TEXT, brainId TEXT
);
CREATE INDEX IF NOT EXISTS conversations_by_parent ON conversations (parentId, isPinned DESC, updatedAt DESC);
CREATE INDEX IF NOT EXISTS conversations_by_workspace ON conversations (workspaceId);
-- Whoever may read a message is sent all of its columns.
CREATE TABLE IF NOT EXISTS messages (
  position INTEGER PRIMARY KEY AUTOINCREMENT, id TEXT NOT NULL UNIQUE,
  conversationId TEXT NOT NULL REFERENCES conversations ON DELETE CASCADE,
  role TEXT NOT NULL, status TEXT NOT NULL, content TEXT NOT NULL, contentParts TEXT NOT NULL DEFAULT '[]',
  tokenCount TEXT, reactions TEXT NOT NULL DEFAULT '[]', createdAt TEXT NOT NULL, updatedAt TEXT NOT NULL,
  userId TEXT, askFrom TEXT, modelName TEXT, replyTo TEXT
);
CREATE INDEX IF NOT EXISTS messages_by_conversation ON messages (conversationId, position);
CREATE TABLE IF NOT EXISTS shares (
  id TEXT PRIMARY KEY, conversationId TEXT NOT NULL REFERENCES conversations ON DELETE CASCADE,
  ownerId TEXT NOT NULL, title TEXT NOT NULL, messages TEXT NOT NULL, createdAt TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS shares_by_conversation ON shares (conversationId);
CREATE TABLE IF NOT EXISTS assets (
  id TEXT PRIMARY KEY, ownerId TEXT NOT NULL, extension TEXT NOT NULL, mediaType TEXT NOT NULL,
  originalFilename TEXT, sizeBytes INTEGER NOT NULL, createdAt TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS assets_by_owner ON assets (ownerId, createdAt DESC);

CREATE TABLE IF NOT EXISTS brains (
  id TEXT PRIMARY KEY, workspaceId TEXT NOT NULL REFERENCES workspaces ON DELETE CASCADE,
  name TEXT NOT NULL, description TEXT, digest TEXT, createdBy TEXT NOT NULL, createdAt TEXT NOT NULL, updatedAt TEXT NOT NULL
);
CREATE TABLE IF NOT EXISTS brain_entries (
  id TEXT PRIMARY KEY, brainId TEXT NOT NULL REFERENCES brains ON DELETE CASCADE,
  title TEXT NOT NULL, content TEXT NOT NULL, archived INTEGER NOT NULL DEFAULT 0, enrichmentStatus TEXT NOT NULL,
  conversationId TEXT, createdAt TEXT NOT NULL, updatedAt TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS entries_by_brain ON brain_entries (brainId);
CREATE TABLE IF NOT EXISTS brain_links (
  id TEXT PRIMARY KEY, source TEXT NOT NULL REFERENCES brain_entries ON DELETE CASCADE,
  target TEXT NOT NULL REFERENCES brain_entries ON DELETE CASCADE,
  type TEXT NOT NULL, rationale TEXT, createdBy TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS links_by_source ON brain_links (source);
CREATE INDEX IF NOT EXISTS links_by_target ON brain_links (target);

CREATE TABLE IF NOT EXISTS laboratories (id TEXT PRIMARY KEY, ownerId TEXT NOT NULL, kind TEXT NOT NULL, UNIQUE (ownerId, kind));
CREATE TABLE IF NOT EXISTS usages (
  id TEXT PRIMARY KEY, userId TEXT NOT NULL, featureName TEXT, usedStars INTEGER NOT NULL, createdAt TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS usages_by_user ON usages (userId, createdAt);
CREATE TABLE IF NOT EXISTS tickets (id TEXT PRIMARY KEY, userId TEXT NOT NULL, status TEXT NOT NULL, createdAt TEXT NOT NULL);
CREATE TABLE IF NOT EXISTS ticket_messages (
  position INTEGER PRIMARY KEY AUTOINCREMENT, id TEXT NOT NULL,
  ticketId TEXT NOT NULL REFERENCES tickets ON DELETE CASCADE, content TEXT NOT NULL, author TEXT NOT NULL,
  authorName TEXT NOT NULL, isPrivate INTEGER NOT NULL DEFAULT 0, isRead INTEGER NOT NULL DEFAULT 1, createdAt TEXT NOT NULL
);
PRAGMA foreign_keys = ON;
`
