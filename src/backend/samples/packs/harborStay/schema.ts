/**
 * Creates the hotel sample's tables, indexes and views, with referenced tables declared before
 * those that point to them. Column names have to match the keys of the generated rows, and
 * PropertyCode and Email must be unique. Dates are ISO text, so comparing and sorting them as
 * strings follows the calendar. Both views skip cancelled bookings but include confirmed stays
 * still to come. The property summary tests status in its LEFT JOIN, so a hotel without bookings
 * keeps a row with zero revenue and its base rate, whereas the channel mix uses inner joins and
 * shows only combinations that were booked.
 */
export const SCHEMA = `
CREATE TABLE Properties (
  PropertyID INTEGER PRIMARY KEY,
  PropertyCode TEXT NOT NULL UNIQUE,
  PropertyName TEXT NOT NULL,
  PropertyStyle TEXT NOT NULL,
  City TEXT NOT NULL,
  State TEXT,
  Country TEXT NOT NULL,
  Region TEXT NOT NULL,
  Latitude REAL NOT NULL,
  Longitude REAL NOT NULL,
  RoomCount INTEGER NOT NULL,
  StarRating REAL NOT NULL,
  BaseAdr REAL NOT NULL,
  TargetOccupancyPct REAL NOT NULL
);

CREATE TABLE RoomTypes (
  RoomTypeID INTEGER PRIMARY KEY,
  PropertyID INTEGER NOT NULL,
  RoomTypeName TEXT NOT NULL,
  RoomCategory TEXT NOT NULL,
  MaxGuests INTEGER NOT NULL,
  BaseNightlyRate REAL NOT NULL,
  RoomsAvailable INTEGER NOT NULL,
  FOREIGN KEY (PropertyID) REFERENCES Properties(PropertyID)
);

CREATE TABLE Guests (
  GuestID INTEGER PRIMARY KEY,
  GuestName TEXT NOT NULL,
  Email TEXT NOT NULL UNIQUE,
  LoyaltyTier TEXT NOT NULL,
  HomeCountry TEXT NOT NULL,
  HomeRegion TEXT NOT NULL,
  GuestSegment TEXT NOT NULL,
  JoinDate TEXT NOT NULL
);

CREATE TABLE Bookings (
  BookingID INTEGER PRIMARY KEY,
  PropertyID INTEGER NOT NULL,
  RoomTypeID INTEGER NOT NULL,
  GuestID INTEGER NOT NULL,
  CheckInDate TEXT NOT NULL,
  CheckOutDate TEXT NOT NULL,
  Nights INTEGER NOT NULL,
  BookingChannel TEXT NOT NULL,
  BookingStatus TEXT NOT NULL,
  NightlyRate REAL NOT NULL,
  RoomRevenue REAL NOT NULL,
  AncillaryRevenue REAL NOT NULL,
  TotalRevenue REAL NOT NULL,
  RevPAR REAL NOT NULL,
  FOREIGN KEY (PropertyID) REFERENCES Properties(PropertyID),
  FOREIGN KEY (RoomTypeID) REFERENCES RoomTypes(RoomTypeID),
  FOREIGN KEY (GuestID) REFERENCES Guests(GuestID)
);

CREATE TABLE GuestReviews (
  ReviewID INTEGER PRIMARY KEY,
  BookingID INTEGER NOT NULL,
  PropertyID INTEGER NOT NULL,
  ReviewDate TEXT NOT NULL,
  OverallRating REAL NOT NULL,
  CleanlinessScore REAL NOT NULL,
  ServiceScore REAL NOT NULL,
  Sentiment TEXT NOT NULL,
  FOREIGN KEY (BookingID) REFERENCES Bookings(BookingID),
  FOREIGN KEY (PropertyID) REFERENCES Properties(PropertyID)
);

CREATE INDEX idx_Hosp_RoomTypes_Prop ON RoomTypes(PropertyID);
CREATE INDEX idx_Hosp_Bookings_Prop ON Bookings(PropertyID);
CREATE INDEX idx_Hosp_Bookings_Room ON Bookings(RoomTypeID);
CREATE INDEX idx_Hosp_Bookings_Guest ON Bookings(GuestID);
CREATE INDEX idx_Hosp_Bookings_Date ON Bookings(CheckInDate);
CREATE INDEX idx_Hosp_Reviews_Booking ON GuestReviews(BookingID);

CREATE VIEW vw_PropertyRevparSummary AS
SELECT
  p.PropertyID, p.PropertyName, p.PropertyStyle, p.City, p.Country, p.Region, p.RoomCount,
  COUNT(b.BookingID) AS CompletedBookings,
  COALESCE(SUM(b.Nights), 0) AS RoomNightsSold,
  ROUND(COALESCE(AVG(b.NightlyRate), p.BaseAdr), 2) AS AvgADR,
  ROUND(COALESCE(SUM(b.RoomRevenue), 0), 2) AS TotalRoomRevenue,
  ROUND(COALESCE(AVG(b.RevPAR), 0), 2) AS AvgRevPAR
FROM Properties p
LEFT JOIN Bookings b ON b.PropertyID = p.PropertyID AND b.BookingStatus <> 'Cancelled'
GROUP BY p.PropertyID, p.PropertyName, p.PropertyStyle, p.City, p.Country, p.Region, p.RoomCount, p.BaseAdr;

CREATE VIEW vw_ChannelRevenueMix AS
SELECT
  p.Region, b.BookingChannel, r.RoomCategory, g.LoyaltyTier,
  COUNT(b.BookingID) AS Bookings,
  SUM(b.Nights) AS RoomNights,
  ROUND(AVG(b.NightlyRate), 2) AS AvgADR,
  ROUND(SUM(b.RoomRevenue), 2) AS RoomRevenue
FROM Bookings b
INNER JOIN Properties p ON p.PropertyID = b.PropertyID
INNER JOIN RoomTypes r ON r.RoomTypeID = b.RoomTypeID
INNER JOIN Guests g ON g.GuestID = b.GuestID
WHERE b.BookingStatus <> 'Cancelled'
GROUP BY p.Region, b.BookingChannel, r.RoomCategory, g.LoyaltyTier;`
