/**
 * Holds the SQLite script for the streaming database. Titles belong to creators, sessions join a
 * subscriber to a title, and events belong to a subscriber, so parents have to be inserted first
 * when foreign keys are enforced. Dates are ISO text, which sorts in date order and lets queries
 * cut out the month with SUBSTR. vw_CountryWatchSummary repeats a subscriber once per session,
 * hence COUNT(DISTINCT): three sessions still make one subscriber. Its INNER JOIN leaves out
 * people who never watched. vw_GenreEngagement counts viewers per genre, origin and quarter, so
 * adding up its UniqueViewers can count one person several times.
 */
export const SCHEMA = `
CREATE TABLE Creators (
  CreatorID INTEGER PRIMARY KEY,
  CreatorName TEXT NOT NULL,
  StudioType TEXT NOT NULL,
  OriginCountry TEXT NOT NULL,
  PrimaryGenre TEXT NOT NULL
);

CREATE TABLE Titles (
  TitleID INTEGER PRIMARY KEY,
  CreatorID INTEGER NOT NULL,
  TitleName TEXT NOT NULL,
  Genre TEXT NOT NULL,
  ContentOrigin TEXT NOT NULL,
  ReleaseDate TEXT NOT NULL,
  RuntimeMinutes INTEGER NOT NULL,
  ProductionBudgetM REAL NOT NULL,
  FOREIGN KEY (CreatorID) REFERENCES Creators(CreatorID)
);

CREATE TABLE Subscribers (
  SubscriberID INTEGER PRIMARY KEY,
  Handle TEXT NOT NULL UNIQUE,
  Country TEXT NOT NULL,
  Region TEXT NOT NULL,
  SubscriptionTier TEXT NOT NULL,
  MonthlyFee REAL NOT NULL,
  JoinDate TEXT NOT NULL,
  AccountStatus TEXT NOT NULL
);

CREATE TABLE WatchSessions (
  SessionID INTEGER PRIMARY KEY,
  SubscriberID INTEGER NOT NULL,
  TitleID INTEGER NOT NULL,
  SessionDate TEXT NOT NULL,
  QuarterLabel TEXT NOT NULL,
  DeviceType TEXT NOT NULL,
  WatchHours REAL NOT NULL,
  CompletionPct REAL NOT NULL,
  AdRevenue REAL NOT NULL,
  FOREIGN KEY (SubscriberID) REFERENCES Subscribers(SubscriberID),
  FOREIGN KEY (TitleID) REFERENCES Titles(TitleID)
);

CREATE TABLE SubscriptionEvents (
  EventID INTEGER PRIMARY KEY,
  SubscriberID INTEGER NOT NULL,
  EventDate TEXT NOT NULL,
  EventType TEXT NOT NULL,
  PlanTier TEXT NOT NULL,
  MonthlyDelta REAL NOT NULL,
  FOREIGN KEY (SubscriberID) REFERENCES Subscribers(SubscriberID)
);

CREATE INDEX idx_Media_Titles_Creator ON Titles(CreatorID);
CREATE INDEX idx_Media_Titles_Genre ON Titles(Genre);
CREATE INDEX idx_Media_Subs_Country ON Subscribers(Country);
CREATE INDEX idx_Media_Sessions_Sub ON WatchSessions(SubscriberID);
CREATE INDEX idx_Media_Sessions_Title ON WatchSessions(TitleID);
CREATE INDEX idx_Media_Sessions_Date ON WatchSessions(SessionDate);
CREATE INDEX idx_Media_Events_Sub ON SubscriptionEvents(SubscriberID);

CREATE VIEW vw_CountryWatchSummary AS
SELECT
  s.Country,
  s.Region,
  COUNT(DISTINCT s.SubscriberID) AS Subscribers,
  COUNT(w.SessionID) AS Sessions,
  ROUND(SUM(w.WatchHours), 1) AS TotalWatchHours,
  ROUND(AVG(w.CompletionPct), 1) AS AvgCompletionPct,
  ROUND(SUM(w.AdRevenue), 2) AS TotalAdRevenue
FROM Subscribers s
INNER JOIN WatchSessions w ON w.SubscriberID = s.SubscriberID
GROUP BY s.Country, s.Region;

CREATE VIEW vw_GenreEngagement AS
SELECT
  t.Genre, t.ContentOrigin, w.QuarterLabel,
  COUNT(w.SessionID) AS Sessions,
  COUNT(DISTINCT w.SubscriberID) AS UniqueViewers,
  ROUND(SUM(w.WatchHours), 1) AS WatchHours,
  ROUND(AVG(w.CompletionPct), 1) AS AvgCompletionPct
FROM WatchSessions w
INNER JOIN Titles t ON t.TitleID = w.TitleID
GROUP BY t.Genre, t.ContentOrigin, w.QuarterLabel;`
